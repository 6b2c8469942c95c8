#pragma once
#include "fight/ai/AIPart.h"

// The opponent's guard, as it sees it, and what it does about one who waits behind it.
class AIOtherGuard : public AIPart {
public:
    using AIPart::AIPart;

    void Watch();
    bool IsInTheWay() const;
    bool MayBreak();
    bool HidesHim() const;
    bool Meet();  // in place of a plain blow
    void WaitInTurn();
    bool WaitsInTurn() const;
    bool EndsWait();

    bool isUp = false;
    float loweredFor = 0;  // and he could guard

private:
    float hiding = 0;  // the share of the last seconds that he has stood behind it
    double sawAsItIs = 0;
    float quietFor = 0;  // it was up, and nobody struck
    double waitsTill = 0;
};
