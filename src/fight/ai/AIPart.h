#pragma once
#include "engine/base/Ref.h"

class AnimationController;
class NewAIController;
struct AIBalanceInfo;

// One skill of the AI, with a state of its own. `Own` is the AI's robot, `Opponent` the robot that it fights.
class AIPart {
public:
    static constexpr double Never = 1e9;  // a game time that is never reached; `-Never` is long past

    explicit AIPart(NewAIController& player) : ai(player) {}
    AIPart(const AIPart&) = delete;
    AIPart& operator=(const AIPart&) = delete;

protected:
    AnimationController& Own() const;
    Ref<AnimationController> Opponent() const;
    const AIBalanceInfo& Numbers() const;
    bool Chance(float easy, float hard) const;
    float Share() const;  // random, from 0 up to 1

    NewAIController& ai;
};
