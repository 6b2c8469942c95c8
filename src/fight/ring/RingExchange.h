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

// What two robots do while one holds the other. A grip has landed; whoever is held may answer it with a card of his
// own, then the hold changes hands, as often as somebody can pay. When nobody answers, the move comes, and after it
// perhaps the end of the fight. All of it is one routine, so that no card is lost on the way.
class RingExchange : public Component {
public:
    void Lead(RingHost& match) { match_ = &match; }
    void Begin(ControlsScript& holder, const Card& card);
    void Climb(ControlsScript& climber);  // to the belt, once the ladder stands
    void Step(float seconds);
    void StandInRing();  // the ladder: back to where they fight

    // Whether a press is meant for what is going on here, and not for the robot's next move.
    bool Takes(ControlsScript& robot, eButton button);
    void Tap();
    void Swipe(ANALOG_STATE direction);

    bool IsOn() const { return bool(holder_); }
    ControlsScript* Holder() const { return holder_.Get(); }
    ControlsScript* Held() const { return held_.Get(); }
    const Card& HeldWith() const { return card_; }
    bool IsAsking() const { return window_ > 0; }  // an answer counts now
    // The share of the time for it that is left, as it is shown: whoever is a little late for that still answers.
    float Window() const { return std::max(0.0f, window_ - overlap_) / windowLength_; }
    int Answers() const { return answers_; }         // so often it has changed hands
    bool IsTooEarly() const { return isTooEarly_; }  // somebody has answered before he could see it open
    bool IsTooLate() const { return hasOpened_ && Window() <= 0; }
    float PriceOf(const Card& answer) const;
    bool CanAnswer(const ControlsScript& robot, const Card& answer, const Card& held) const;
    bool CanAnswer(const ControlsScript& robot, const Card& answer) const { return CanAnswer(robot, answer, card_); }
    bool HasAnswer(const ControlsScript& robot, const Card& held) const;
    bool HasWayOut() const;  // out of this hold, for somebody who can pay

    void CloseWindowSoon();                        // who is held won't answer
    bool CanCallPartner() const;                   // the holder, before his move begins
    QTEGame* Game() const { return game_.get(); }  // null while there is none
    template <class G>
    const G* GameAs() const {
        return dynamic_cast<const G*>(game_.get());
    }
    bool IsPinning() const { return isPinning_; }
    bool IsKickedOut() const { return isPinning_ && isKickedOut_; }  // who was pinned has a shoulder up
    int Count() const { return count_; }                             // of the pin
    bool IsLastChance() const { return isLastChance_; }              // of who is counted out
    static Event<const ControlsScript& /*pinning*/, bool /*isCountOut*/, bool /*success*/> OnPinEnds;

private:
    bool IsEnd(const ControlsScript& holder) const;
    static constexpr float ResultShown = 0.6f;  // seconds, for which a game that is over still shows how it has ended

    Routine Run(ControlsScript* holder, Card card);
    Routine Hold();
    void RaiseBegin(bool atWindow) const;
    void OpenWindow();
    bool AnswersByItself(const ControlsScript& robot) const;
    void AnswerByItself();
    void Turn();  // the answer takes over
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
    // --- the belt
    Routine Ladder(ControlsScript* climber);
    Routine Attempt();
    Routine Stomp(float points);
    Routine Fall();
    Routine TakeBelt();
    void LeaveLadder();

    static void Cut(float seconds);
    static void Film(const ControlsScript& robot, eSpCameraState state, const std::string& caption = {});
    Routine Ended();  // of a game
    void Pose(const MoveInfo& move, eRingRole holder, eRingRole held, float fade);
    void Place(float distance, float seconds);
    void StandApart(bool isHeldLying);
    bool MayPin() const;
    void Hurt(float points, bool isBlow);  // of the held one's health; a blow may be critical, and shows its number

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
    AnimationController* partner_ = nullptr;  // whom the holder has called
    bool isForCharge_ = false;                // it began with one, which cost nothing: what answers it hurts less
    float window_ = 0, windowLength_ = 1, overlap_ = 0, heldFor_ = 0;  // seconds
    bool isTooEarly_ = false, hasOpened_ = false, isPinning_ = false, isLastChance_ = false;
    float lastChanceFactor_ = 0, earlyPinFactor_ = 0;  // factors of this pin
    bool isKickedOut_ = false;
    bool isEnd_ = false;       // nothing helps who is held
    bool isBeltFree_ = false;  // for who has climbed
    int count_ = 0;
    std::unique_ptr<QTEGame> game_;
};
