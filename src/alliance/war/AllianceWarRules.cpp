#include "alliance/war/AllianceWarRules.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "config/iCDNZuvioJSON.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "engine/scene/Loop.h"
#include "player/items/RewardTables.h"

// Reads the service's latest version of a table, once per run of the game.
template <class T>
static const T& Read(const char* file) {
    static Ptr<T> table;
    static const bool ends = (engine::OnReset([] { table.Reset(); }), true);
    (void)ends;
    if (!table) table = iCDNZuvioJSON::GetObject<T>(fmt::format("Alliance/AllianceWar/{}", file));
    if (!table) table = Make<T>();
    return *table;
}

const AllianceWarScoreInfo& AllianceWarScoreInfo::Instance() {
    return Read<AllianceWarScoreInfo>("AllianceWarScoringData.txt");
}
const AllianceWarRewards& AllianceWarRewards::Instance() {
    return Read<AllianceWarRewards>("AllianceWarRewardsData.txt");
}

const AllianceTierInfo& AllianceWarScoreInfo::TierOf(double warRating) const {
    static const AllianceTierInfo first;
    const AllianceTierInfo* tier = &first;
    for (const AllianceTierInfo& next : AllianceTierInfoList)
        if (warRating >= next.MinRange || tier == &first) tier = &next;
    return *tier;
}

int AllianceWarScoreInfo::PointsFor(int attempts) const {
    return NodeTransitionValue + (AttackBonusValue >> std::clamp(attempts - 1, 0, 30));
}

std::vector<RewardItem> AllianceWarRewards::Of(const AllianceTierInfo& tier, bool isWon, bool hasFought) const {
    const TierAllianceWarReward* row = nullptr;
    for (const TierAllianceWarReward& next : m_AllianceWarRewardsList)
        if (!row || next.m_eAllianceTier <= tier.m_eAllianceTier) row = &next;
    std::vector<RewardItem> items;
    auto add = [&](const RewardList& list, int percent) {
        if (percent < 1 || tier.MuliplierVal < 1) return;
        for (RewardItem item : list.GetRewardItemList()) {
            item = GrownPrize(item);
            item.m_quantity = std::max(1, item.m_quantity * percent / 100 * tier.MuliplierVal / 100);
            auto same = std::ranges::find_if(items, [&](const RewardItem& other) { return other.Equals(item); });
            if (same == items.end()) items.push_back(item);
            else same->m_quantity += item.m_quantity;
        }
    };
    if (!row) return items;
    if (isWon) add(row->m_VictoryRewardList, row->VictoryFullRwdExporationPercentage);
    else add(row->m_DefeatRewardList, row->DefeatFullRwdExporationPercentage);
    if (hasFought) add(row->m_ParticipationRewardList, row->ParticipationFullRwdExporationPercentage);
    return items;
}

// The better the rival, the more a victory raises the rating, and the less a defeat lowers it.
WarScores WarScores::Of(double warRating, double rivalsRating) {
    constexpr double MostChange = 40, TenTimesBetter = 400;
    WarScores scores;
    scores.WarRating = warRating;
    scores.ExpectedOutcome = 1 / (1 + std::pow(10, (rivalsRating - warRating) / TenTimesBetter));
    scores.WinDeltaRating = std::round(MostChange * (1 - scores.ExpectedOutcome));
    scores.LoseDeltaRating = -std::round(MostChange * scores.ExpectedOutcome);
    return scores;
}

double WarScores::DeltaRating(eWarResult result) const {
    if (result == eWarResult::DRAWN) return (WinDeltaRating + LoseDeltaRating) / 2;
    return result == eWarResult::WON ? WinDeltaRating : LoseDeltaRating;
}
