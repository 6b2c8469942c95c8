#pragma once
#include "fight/ai/AIPart.h"

// The AI's counterattack on an opponent that is open after its own attack.
class AIRiposte : public AIPart {
public:
    using AIPart::AIPart;

    void Watch();
    void MayDecide();
    void Strike();
    void MayLeaveGuard();

    bool isDue = false;
    float leavesGuard = 0;  // percent: chance that the open opponent may still guard

private:
    bool knowsOpening = false;
    bool comesLate = false;  // the counterattack waits until the opponent can nearly guard again
    double openedAt = 0;
};
