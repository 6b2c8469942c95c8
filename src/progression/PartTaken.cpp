#include "progression/PartTaken.h"

#include <algorithm>
#include <cmath>

#include "player/items/RewardItem.h"

PartTaken PartTaken::PaidIfWon() const {
    constexpr double Least = 0.25;
    return IsNothing() ? *this : PartTaken{std::min(before, after - Least), after};
}

int PartTaken::Percent() const { return std::max(1, int(std::lround(100 * (after - before)))); }

int PartTaken::Of(int whole) const {
    auto upTo = [=](double part) { return int(whole * std::min(part, 1.0) + 1e-6); };
    return upTo(after) - upTo(before);
}

std::vector<RewardItem> PartTaken::Of(std::vector<RewardItem> prize) const {
    for (RewardItem& item : prize) item.m_quantity = Of(item.m_quantity);
    return prize;
}
