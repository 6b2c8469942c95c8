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

struct FightControls {
    ANALOG_STATE stick = ANALOG_STATE::NULL_;  // RIGHT: towards the opponent
    bool dash = false;                         // double tap of the stick
    bool light = false, heavy = false, block = false, special = false;
    bool tag = false;
    bool tap = false;  // one correct input for the quick-time event of a special move
};

// Runs a whole fight without its screens, for tests, tuning and measurements.
class HeadlessFight : public engine::Tracked {
public:
    using Team = std::vector<Ptr<CharacterDetails>>;
    using Contenders = std::vector<Ptr<Contender>>;
    using Hands = std::function<FightControls(AnimationController& robot)>;

    // `hands` play the player's side. If they are empty, the AI plays both sides.
    HeadlessFight(const Team& player, const Team& opponent, const FightSetup& setup, Hands hands);
    HeadlessFight(const Contenders& player, const Contenders& opponent, const FightSetup& setup, Hands hands);
    ~HeadlessFight();

    // A plain robot without abilities.
    static Ptr<CharacterDetails> Robot(float health = 600, float damage = 20);
    // As strong as Robot(), but with body, moves and character of the catalogue's robot with that file name.
    static Ptr<CharacterDetails> RobotLike(std::string_view prefab, float health = 600, float damage = 20);

    bool Step();                   // plays one frame; returns false when the results are due
    bool Run(float limitSeconds);  // returns false if the time limit was reached first
    bool IsFighting() const { return seconds_ > 0; }
    bool HasEnded() const { return hasEnded_; }
    bool PlayerWon() const { return playerWon_; }
    float Seconds() const { return seconds_; }  // length of the fight so far, without intros and breaks
    int Rounds() const { return rounds_; }

    float ripOffSkill = 0.7f;  // chance to win the quick-time event that ends a fight
    std::function<void()> onStep;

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
