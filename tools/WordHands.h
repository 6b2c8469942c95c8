#pragma once
#include <array>
#include <utility>

#include "WordsRead.h"
#include "engine/base/Random.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/match/FightHands.h"

// A simulated player who answers the opponent only by following the words on the screen.
class WordHands {
public:
    enum class Way { Fights, Waits, Pokes };  // Pokes: waits, but hits robots that still crouch for a jump

    WordHands(unsigned seed, float skill, Way way) : chance_(seed), skill_(skill), way_(way) {}

    FightControls operator()(AnimationController& robot) {
        int word = words_.Find(Words);
        if (word != std::exchange(seen_, word) && word >= 0) {
            told_ = chance_.Chance(skill_) ? word : -1;
            readIn_ = chance_.Range(18, 31) + (word == LeapBack ? SecondPress : 0);
        }
        if (told_ >= 0 && --readIn_ <= 0) Heed(std::exchange(told_, -1), robot.battleGauge->IsInSpecial());
        FightControls now = busyFor_ > 0 ? --busyFor_, std::exchange(press_, {.block = press_.block})
            : way_ != Way::Fights        ? FightControls{.block = true}
                                         : Fight(robot);
        now.tap = chance_.Chance(0.1f);
        return now;
    }

private:
    enum { Open, BreakGuard, LeapBack, StrikeFirst, LeapLater, Special };
    static constexpr std::array<const char*, 6> Words = {"OPEN!",        "BREAK THE GUARD",    "LEAP BACK",
                                                         "STRIKE FIRST", "LEAP ONCE IT JUMPS", "SPECIAL MOVE!"};

    static constexpr int SecondPress = 6;  // frames between the two presses that a leap needs

    void Do(FightControls press, int frames) { press_ = press, busyFor_ = frames; }
    void Heed(int word, bool hasSpecial) {
        using enum ANALOG_STATE;
        if (word == Open) Do({.heavy = !hasSpecial, .special = hasSpecial}, 12);
        else if (word == BreakGuard) Do({.stick = UP, .heavy = true}, 40);
        else if (word == LeapBack) Do({.stick = LEFT, .dash = true}, 28);
        else if (word == StrikeFirst || (word == LeapLater && way_ == Way::Pokes)) Do({.light = true}, 12);
        else if (word == Special) Do({.block = true}, 60);  // keeps guarding until the attack comes
    }
    FightControls Fight(AnimationController& robot) {
        using enum ANALOG_STATE;
        if (robot.footing.IsOutOfRange() || robot.footing.IsFarRange()) return {.stick = RIGHT};
        if (--pause_ > 0) return {};
        pause_ = chance_.Range(14, 34);
        if (robot.battleGauge->IsInSpecial() && chance_.Chance(0.3f)) return {.special = true};
        if (chance_.Chance(0.2f)) Do({.block = true}, chance_.Range(20, 45));
        static constexpr ANALOG_STATE sticks[] = {NULL_, NULL_, RIGHT, UP, DOWN, LEFT};
        bool isHeavy = chance_.Chance(0.15f);
        return {.stick = sticks[chance_.Range(0, 6)], .light = !isHeavy, .heavy = isHeavy};
    }

    engine::Random chance_;
    float skill_;
    Way way_;
    WordsRead words_;
    int seen_ = -1, told_ = -1, readIn_ = 0, busyFor_ = 0, pause_ = 0;
    FightControls press_;
};
