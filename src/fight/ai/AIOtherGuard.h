#pragma once
#include "fight/ai/AIPart.h"

// Watches the opponent's guard, and decides what the AI does while the opponent waits behind it.
class AIOtherGuard : public AIPart {
public:
    using AIPart::AIPart;

    void Watch();
    bool IsInTheWay() const;
    bool MayBreak();
    bool HidesHim() const;
    bool Meet();  // breaks a raised guard or waits; false if the AI attacks all the same
    void WaitInTurn();
    bool WaitsInTurn() const;
    bool EndsWait();

    bool isUp = false;
    float loweredFor = 0;  // seconds for which the opponent could have guarded, but didn't

private:
    float hiding = 0;  // share of the last seconds that the opponent has spent behind its guard
    double sawAsItIs = 0;
    float quietFor = 0;
    double waitsTill = 0;
};
