#pragma once
#include <vector>

class RewardItem;

// Where many wear an opponent down one after the other, each fight pays for its own part of him: this much of his
// health was gone before it, and after it. What can't be divided belongs to the last blow.
struct PartTaken {
    double before = 0, after = 1;

    bool IsAll() const { return before <= 0 && after >= 1; }
    bool IsNothing() const { return after <= before; }
    int Percent() const;                                              // at least 1
    int Of(int whole) const;                                          // all parts together are the whole
    std::vector<RewardItem> Of(std::vector<RewardItem> prize) const;  // in the same order; some may be nothing
};
