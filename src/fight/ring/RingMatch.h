#pragma once
#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "fight/ring/RingHost.h"
#include "fight/ring/RingKind.h"
#include "fight/ring/RingLesson.h"

class AnimationController;
class ControlsScript;
class RingExchange;
enum class CharacterState : int;

// A ring fight: takes the lead of both robots when the count-down ends, and gives it back once somebody has won, so
// that victory, results and rewards are those of every fight.
class RingMatch : public Component, public RingHost {
public:
    static RingMatch* Current();
    using AddAI = void (*)(AnimationController& robot);  // to each that no person plays
    static void Begin(AnimationController& player, AnimationController& opponent, AddAI addAI);

    ControlsScript& Player() const { return *player_; }
    ControlsScript& Opponent() const { return *opponent_; }
    RingExchange& Exchange() const { return *exchange_; }
    const RingKind& Kind() const override { return *kind_; }
    bool IsAmongFirst() const override { return isAmongFirst_; }
    void SetAmongFirst(bool is) { isAmongFirst_ = is; }
    const RingLesson& Lesson() const override { return lesson_; }
    void Ask(eButton button);  // until he does it, or StopAsking
    void StopAsking() { lesson_.StopAsking(); }

    bool Takes(ControlsScript& robot, eButton button) override;
    void Hold(ControlsScript& holder, const Card& card) override;
    void Beat(ControlsScript& loser) override;
    void Decide(ControlsScript& winner) override;
    bool IsDecided() const { return isDecided_; }
    bool IsWon() const { return isWon_; }                             // by the player
    bool HasLost() const { return winner_ && winner_ == opponent_; }  // the player
    void ChangeRobot(ControlsScript& robot) override;
    void ChangeRobot(ControlsScript& robot, int mate);
    void CallMate(int mate) { calledMate_ = mate; }  // he comes when the player's robot is free to go
    bool IsChanging() const { return bool(leaving_); }
    bool HasMate(const ControlsScript& robot) const override { return Mate(robot) >= 0; }
    AnimationController* Partner(const ControlsScript& robot) const override;
    int Mate(const ControlsScript& robot) const;  // the healthiest of its team who waits outside; -1 for none
    int OpponentsChanges() const { return opponentsChanges_; }  // of robots, as he wanted

    // Whether the player could end the fight with a grab, if the other one stood open.
    bool CanEnd() const;
    bool CanGrab(eButton card) const;  // the player, the opponent as he stands
    float ParryTime(bool ofCharge) const override;
    float Heat() const override;
    float Clock() const { return clock_; }  // seconds left; 0 without one
    bool IsTimeUp() const { return kind_->clock && clock_ <= 0; }
    float Ladder() const { return ladder_; }  // 0 to 1: then somebody climbs
    bool IsLadderUp() const { return kind_->hasLadder && ladder_ >= 1; }
    void FillLadder(float damage, bool isBeaten);
    void ResetLadder() override;

    void Created() override;
    void FixedUpdate() override;

private:
    ControlsScript* Lead(AnimationController& robot);
    void BringIn(ControlsScript& leaving, int mate, CharacterState exit);
    Routine Change(ControlsScript* leaving, AnimationController* incoming);
    void StepEnd();
    void Celebrate(ControlsScript& winner);
    static void GiveBack(AnimationController& robot);
    ControlsScript* BeatenTooLong() const;  // null while nobody is
    void StepClock(float seconds);
    void StepRobots(float seconds);
    bool IsAsked(eButton button) const;
    void StepLadder();
    ControlsScript& Ahead() const;
    void TakeOverGauge() const;
    void ShowEnergy() const;

    Ref<ControlsScript> player_, opponent_;
    Ref<RingExchange> exchange_;
    const RingKind* kind_ = nullptr;
    AddAI addAI_ = nullptr;
    Ref<ControlsScript> leaving_;  // while a team mate comes in for it
    int calledMate_ = -1;          // the mate whom the player has called
    int opponentsChanges_ = 0;
    float clock_ = 0, ladder_ = 0, fought_ = 0;
    bool isDecided_ = false, isWon_ = false, isAmongFirst_ = false;
    Ref<ControlsScript> winner_;  // who celebrates in so many seconds
    float endsIn_ = 0;
    RingLesson lesson_;
};
