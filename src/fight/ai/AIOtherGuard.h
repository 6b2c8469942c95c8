#pragma once
#include "fight/ai/AIPart.h"

// Watches the opponent's guard, and decides what the AI does while the opponent waits behind it.
class AIOtherGuard : public AIPart {
public:
    using AIPart::AIPart;

    void Watch();
    bool IsGuarding() const;
    bool IsInTheWay() const;
    bool MayBreak();
    bool HidesHim() const;
    bool Meet();  // breaks the opponent's guard or waits; false if the AI may attack
    void WaitInTurn();
    bool WaitsInTurn() const;
    bool EndsWait();

    bool isUp = false;
    float loweredFor = 0;  // seconds for which the opponent could have guarded, but didn't

private:
    float loweredNearFor = 0;  // the same as `loweredFor`, but only while the opponent is near
    float hiding = 0;          // how often the opponent has lately guarded when it could, from 0 to 1
    double sawAsItIs = 0;
    float quietFor = 0;
    double waitsTill = 0;
};
