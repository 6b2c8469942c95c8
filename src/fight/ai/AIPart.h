#pragma once
#include "engine/base/Ref.h"

class AnimationController;
class NewAIController;
struct AIBalanceInfo;

// One thing that the computer player of a robot minds. It has a state of its own, and knows both robots.
class AIPart {
public:
    static constexpr double Never = 1e9;  // seconds

    explicit AIPart(NewAIController& player) : ai(player) {}
    AIPart(const AIPart&) = delete;
    AIPart& operator=(const AIPart&) = delete;

protected:
    AnimationController& Own() const;
    Ref<AnimationController> Opponent() const;
    const AIBalanceInfo& Numbers() const;
    bool Chance(float easy, float hard) const;
    float Share() const;  // drawn, from 0 up to 1

    NewAIController& ai;
};
