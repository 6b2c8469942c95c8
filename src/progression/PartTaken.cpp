#include "progression/PartTaken.h"

#include <algorithm>
#include <cmath>

#include "economy/RewardItem.h"

int PartTaken::Percent() const { return std::max(1, int(std::lround(100 * (after - before)))); }

// All parts together are the whole, to the last coin.
std::vector<RewardItem> PartTaken::Of(std::vector<RewardItem> prize) const {
    for (RewardItem& item : prize) {
        auto upTo = [all = item.m_quantity](double part) { return int(all * std::min(part, 1.0) + 1e-6); };
        item.m_quantity = upTo(after) - upTo(before);
    }
    return prize;
}
