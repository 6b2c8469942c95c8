#pragma once
#include "engine/base/Event.h"
#include "engine/base/Fields.h"

// The public scores of an alliance. What e1 to e5 and x1 to x20 mean is up to the feature that sets them.
class QV_ClanProfileScores {
public:
    int rank = 0, level = 0, wins = 0, losses = 0, played = 0, aWins = 0, aLosses = 0, pWins = 0, pLosses = 0;
    double xp = 0, hp = 0, rp = 0, e1 = 0, e2 = 0, e3 = 0, e4 = 0, e5 = 0;
    double x1 = 0, x2 = 0, x3 = 0, x4 = 0, x5 = 0, x6 = 0, x7 = 0, x8 = 0, x9 = 0, x10 = 0;
    double x11 = 0, x12 = 0, x13 = 0, x14 = 0, x15 = 0, x16 = 0, x17 = 0, x18 = 0, x19 = 0, x20 = 0;
    FIELDS(rank, level, wins, losses, played, aWins, aLosses, pWins, pLosses, xp, hp, rp, e1, e2, e3, e4, e5, x1, x2,
           x3, x4, x5, x6, x7, x8, x9, x10, x11, x12, x13, x14, x15, x16, x17, x18, x19, x20)

    static inline Event<> OnUpdatedEvent;
};
