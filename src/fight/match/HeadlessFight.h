#pragma once
#include <functional>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"
#include "fight/FightTypes.h"
#include "fight/match/FightSetup.h"
#include "ui/events/UIManagerEvents.h"

class AnimationController;
class CharacterDetails;
class Contender;

// What the player's hands do in one frame.
struct FightControls {
    ANALOG_STATE stick = ANALOG_STATE::NULL_;  // RIGHT: towards the opponent
    bool dash = false;                         // the stick twice
    bool light = false, heavy = false, block = false, special = false;
    bool tag = false;  // change to the next robot of the team
    bool tap = false;  // what the quick-time event of a special move asks for, once
};

// A whole fight from scene load to result, without pictures: for tests, for tuning and for measuring. It does what the
// screens do in a shown fight, and plays the player's side through the same controls.
class HeadlessFight : public engine::Tracked {
public:
    using Team = std::vector<Ptr<CharacterDetails>>;
    using Contenders = std::vector<Ptr<Contender>>;
    using Hands = std::function<FightControls(AnimationController& robot)>;

    // Without hands the AI plays both sides.
    HeadlessFight(const Team& player, const Team& opponent, const FightSetup& setup, Hands hands);
    HeadlessFight(const Contenders& player, const Contenders& opponent, const FightSetup& setup, Hands hands);
    ~HeadlessFight();

    // A plain robot, as strong as the catalogue's first ones.
    static Ptr<CharacterDetails> Robot(float health = 600, float damage = 20);
    // As strong as that, with the body, the moves and the temper of the one whose files are called so, if there is one.
    static Ptr<CharacterDetails> RobotLike(std::string_view prefab, float health = 600, float damage = 20);

    bool Step();                   // one frame; false once the results are due
    bool Run(float limitSeconds);  // false when the limit came first
    bool IsFighting() const { return seconds_ > 0; }
    bool HasEnded() const { return hasEnded_; }
    bool PlayerWon() const { return playerWon_; }
    float Seconds() const { return seconds_; }  // of fighting
    int Rounds() const { return rounds_; }

    float ripOffSkill = 0.7f;      // the player's chance to win the quick-time event that ends a fight
    std::function<void()> onStep;  // after each frame

private:
    void Steer();
    void OnScreen(UIManagerEvents::GameState state);
    void OnRipOff();
    void StartNextRound();

    Hands hands_;
    Ref<class ScriptedStick> stick_;
    bool hasEnded_ = false, playerWon_ = false, ripOffDue_ = false;
    float seconds_ = 0, wait_ = 0;
    int rounds_ = 1;
};
