#pragma once
#include "fight/ai/AIPart.h"

// The AI's counterattack while the opponent can't guard after its own attack.
class AIRiposte : public AIPart {
public:
    using AIPart::AIPart;

    void Watch();
    void MayDecide();
    void Strike();
    void MayLeaveGuard();

    bool isDue = false;
    float leavesGuard = 0;  // percent: chance that the opponent may still guard the counterattack

private:
    bool knowsOpening = false;
    bool comesLate = false;  // the counterattack waits until the opponent can nearly guard again
    double openedAt = 0;
};
