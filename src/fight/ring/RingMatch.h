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

// A ring fight. It takes over both robots when the count-down ends, and returns them once somebody has won.
class RingMatch : public Component, public RingHost {
public:
    static RingMatch* Current();
    using AddAI = void (*)(AnimationController& robot);  // gives the robot an AI if no person plays it
    static void Begin(AnimationController& player, AnimationController& opponent, AddAI addAI);

    ControlsScript& Player() const { return *player_; }
    ControlsScript& Opponent() const { return *opponent_; }
    RingExchange& Exchange() const { return *exchange_; }
    const RingKind& Kind() const override { return *kind_; }
    bool IsAmongFirst() const override { return isAmongFirst_; }
    void SetAmongFirst(bool is) { isAmongFirst_ = is; }
    const RingLesson& Lesson() const override { return lesson_; }
    void Ask(eButton button);
    void StopAsking() { lesson_.StopAsking(); }

    bool Takes(ControlsScript& robot, eButton button) override;
    void Hold(ControlsScript& holder, const Card& card) override;
    void Beat(ControlsScript& loser) override;
    void Decide(ControlsScript& winner) override;
    bool IsDecided() const { return isDecided_; }
    bool IsWon() const { return isWon_; }
    bool HasLost() const { return winner_ && winner_ == opponent_; }
    void ChangeRobot(ControlsScript& robot) override;
    void ChangeRobot(ControlsScript& robot, int mate);
    // Chooses the team mate who comes at the player's press of eButton::TAG, as long as that press waits.
    void CallMate(int mate) { calledMate_ = mate; }
    bool IsChanging() const { return bool(leaving_); }
    bool HasMate(const ControlsScript& robot) const override { return Mate(robot) >= 0; }
    AnimationController* Partner(const ControlsScript& robot) override;
    // Index of the healthiest team mate outside the ring; -1 if there is none.
    int Mate(const ControlsScript& robot) const;
    int OpponentsChanges() const { return opponentsChanges_; }  // how often the AI has changed robots by its own choice

    // Whether a grab would defeat the opponent's robot if it landed.
    bool CanEnd() const;
    bool CanGrab(eButton card) const;
    float ParryTime(bool ofCharge) const override;
    float Heat() const override;
    float Clock() const { return clock_; }  // seconds left; 0 without a time limit
    bool IsTimeUp() const { return kind_->clock && clock_ <= 0; }
    float Ladder() const { return ladder_; }  // how near the ladder has come; from 1 on, a robot can climb it
    bool IsLadderUp() const { return kind_->hasLadder && ladder_ >= 1; }
    void FillLadder(float damage, bool isBeaten);
    void ResetLadder() override;

    void Created() override;
    void FixedUpdate() override;

private:
    int TakeCall(const ControlsScript& robot);
    ControlsScript* Lead(AnimationController& robot);
    void BringIn(ControlsScript& leaving, int mate, CharacterState exit);
    Routine Change(ControlsScript* leaving, AnimationController* incoming);
    void StepEnd();
    void Celebrate(ControlsScript& winner);
    static void GiveBack(AnimationController& robot);
    ControlsScript* Exhausted() const;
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
    Ref<ControlsScript> leaving_;  // the robot that a team mate is replacing now; may be empty
    int calledMate_ = -1;          // index of the team mate whom the player has called, or -1
    int opponentsChanges_ = 0;
    float clock_ = 0, ladder_ = 0, fought_ = 0;
    bool isDecided_ = false, isWon_ = false, isAmongFirst_ = false;
    Ref<ControlsScript> winner_;
    float endsIn_ = 0;
    RingLesson lesson_;
};
