#pragma once
#include <algorithm>
#include <memory>
#include <optional>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "fight/ring/Card.h"
#include "fight/ring/games/QTEGame.h"

class AnimationController;
class ControlsScript;
class QTEMeter;
class RingHost;
struct MoveInfo;
enum class ANALOG_STATE : int;
enum class eSpCameraState : int;

// What two robots do while one holds the other. The held robot may answer with a card, and becomes the holder. When no
// answer comes, the holder's card is played, which may end the fight.
class RingExchange : public Component {
public:
    void Lead(RingHost& match) { match_ = &match; }
    void Begin(ControlsScript& holder, const Card& card);
    void Climb(ControlsScript& climber);  // begins the climb to the belt
    void Step(float seconds);
    void StandInRing();

    // Returns true if the button isn't for the robot's next move.
    bool Takes(ControlsScript& robot, eButton button);
    void Tap();
    void Swipe(ANALOG_STATE direction);

    bool IsOn() const { return bool(holder_); }
    ControlsScript* Holder() const { return holder_.Get(); }
    ControlsScript* Held() const { return held_.Get(); }
    const Card& HeldWith() const { return card_; }
    bool IsAsking() const { return window_ > 0; }
    // The share of the answer window that is left, as the screen shows it.
    float Window() const { return std::max(0.0f, window_ - overlap_) / windowLength_; }
    int Answers() const { return answers_; }  // how often the hold has changed hands
    // The held robot pressed a button before a person could have seen the window open.
    bool IsTooEarly() const { return isTooEarly_; }
    bool IsTooLate() const { return hasOpened_ && Window() <= 0; }
    float PriceOf(const Card& answer) const;
    bool CanAnswer(const ControlsScript& robot, const Card& answer, const Card& held) const;
    bool CanAnswer(const ControlsScript& robot, const Card& answer) const { return CanAnswer(robot, answer, card_); }
    bool HasAnswer(const ControlsScript& robot, const Card& held) const;
    bool HasWayOut() const;  // whether this hold can be answered at all, given enough energy

    void CloseWindowSoon();
    bool CanCallPartner() const;
    QTEGame* Game() const { return game_.get(); }  // null if no mini-game is on
    template <class G>
    const G* GameAs() const {
        return dynamic_cast<const G*>(game_.get());
    }
    bool IsPinning() const { return isPinning_; }
    bool IsKickedOut() const { return isPinning_ && isKickedOut_; }
    int Count() const { return count_; }  // of the pin, from 0 to 3
    // The pinned robot has no health left, and uses a last chance to escape the pin.
    bool IsLastChance() const { return isLastChance_; }
    static Event<const ControlsScript& /*pinning*/, bool /*isCountOut*/, bool /*success*/> OnPinEnds;

private:
    bool IsEnd(const ControlsScript& holder) const;
    static constexpr float ResultShown = 0.6f;  // seconds for which a finished mini-game still shows its result

    Routine Run(ControlsScript* holder, Card card);
    Routine Hold();
    void RaiseBegin(bool atWindow) const;
    void OpenWindow();
    bool AnswersByItself(const ControlsScript& robot) const;
    void AnswerByItself();
    void Turn();
    void CallPartner();
    Routine Finish();
    Routine Special(float factor);
    Routine Tandem(AnimationController* partner);
    Routine Throw(float factor);
    void ReportSuccess();
    void ReportHits();
    Routine ThrowOut();
    Routine Submit();
    Routine Squeeze(float pointsASecond);
    Routine Twist(const MoveInfo* hold, float points);
    Routine TwistOnce(const MoveInfo* hold, float points);
    Routine Pin();
    QTEMeter MeterOfCount(bool isCountOut) const;
    Routine LetGo();
    void StandOff();
    void Win();
    Routine Ladder(ControlsScript* climber);
    Routine Attempt();
    Routine Stomp(float points);
    Routine Fall();
    Routine TakeBelt();
    void LeaveLadder();

    static void Cut(float seconds);
    static void Film(const ControlsScript& robot, eSpCameraState state, const std::string& caption = {});
    Routine Ended();
    void Pose(const MoveInfo& move, eRingRole holder, eRingRole held, float fade);
    void Place(float distance, float seconds);
    void StandApart(bool isHeldLying);
    bool MayPin() const;
    // Takes health from the held robot; a blow can be critical, and shows its damage.
    void Hurt(float points, bool isBlow);

    template <class G>
    G& Play(G game) {
        auto made = std::make_unique<G>(std::move(game));
        G& playing = *made;
        game_ = std::move(made);
        return playing;
    }

    RingHost* match_ = nullptr;
    Ref<ControlsScript> holder_, held_;
    Card card_;
    std::optional<eButton> answer_;
    int answers_ = 0;
    AnimationController* partner_ = nullptr;
    bool isForCharge_ = false;  // the hold began with a charge; charges are free, so an answer to one hurts less
    float window_ = 0, windowLength_ = 1, overlap_ = 0, heldFor_ = 0;  // seconds
    bool isTooEarly_ = false, hasOpened_ = false, isPinning_ = false, isLastChance_ = false;
    float lastChanceFactor_ = 0, earlyPinFactor_ = 0;  // random factors for this pin
    bool isKickedOut_ = false;
    bool isEnd_ = false;       // the held robot can't answer, because the screen has told the player to end the fight
    bool isBeltFree_ = false;  // the climber can take the belt
    int count_ = 0;
    std::unique_ptr<QTEGame> game_;
};
