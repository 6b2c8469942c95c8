#pragma once
#include <vector>

class RewardItem;

// Where several players wear an opponent down, each fight is rewarded for its own part of the damage. `before` and
// `after` are the shares of the opponent's health that are gone before and after the fight.
struct PartTaken {
    double before = 0, after = 1;

    // What a won fight is paid for: at least a quarter of the opponent, even if other players had left less of it.
    PartTaken PaidIfWon() const;
    bool IsAll() const { return before <= 0 && after >= 1; }
    bool IsNothing() const { return after <= before; }
    int Percent() const;                                              // at least 1
    int Of(int whole) const;                                          // rounded so that all parts add up to the whole
    std::vector<RewardItem> Of(std::vector<RewardItem> prize) const;  // quantities may be 0
};
