#pragma once
#include "fight/ai/AIPart.h"

// Its answer to a blow that has left the opponent open.
class AIRiposte : public AIPart {
public:
    using AIPart::AIPart;

    void Watch();
    void MayDecide();
    void Strike();
    void MayLeaveGuard();

    bool isDue = false;
    float leavesGuard = 0;  // percent

private:
    bool knowsOpening = false;
    bool comesLate = false;  // so that he can guard it
    double openedAt = 0;
};
