#include "alliance/war/AllianceWarRules.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <set>

#include "config/iCDNZuvioJSON.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "engine/base/Sort.h"
#include "engine/scene/Loop.h"
#include "player/items/PrizeWorth.h"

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

std::vector<WarMemberScore> AllianceWarScoreInfo::ScoresOf(const Members& members, const Places& places) const {
    std::vector<WarMemberScore> scores;
    auto of = [&](const std::string& name) -> WarMemberScore& {
        auto found = std::ranges::find(scores, name, &WarMemberScore::userName);
        return found == scores.end() ? scores.emplace_back(WarMemberScore{name}) : *found;
    };
    for (const ActiveMemberInfo& member : members) of(member.UserName);
    for (const WarPlace& place : places)
        if (place.IsTaken()) {
            WarMemberScore& score = of(place.CapturedBy);
            score.points += PointsFor(place.Attempts), ++score.places;
        }
    StableSort(scores, std::greater(), &WarMemberScore::points);
    return scores;
}

int AllianceWarScoreInfo::PointsOfKinds(const Members& members) const {
    std::set<eCharacterNames> kinds;
    std::set<int> places;  // only one robot can stand on each
    for (const ActiveMemberInfo& member : members)
        for (const DefendingCharacterData& robot : member.m_ListOfDefendingCharacters)
            if (robot.m_NodeID >= 0 && places.insert(robot.m_NodeID).second) kinds.insert(robot.m_eName);
    return int(kinds.size()) * DefenderDiversityValue;
}

int AllianceWarScoreInfo::PointsOf(const Members& members, const Places& places) const {
    int points = PointsOfKinds(members);
    for (const WarMemberScore& score : ScoresOf(members, places)) points += score.points;
    return points;
}

void AllianceWarScoreInfo::Count(WarPersistentData& wars, const RivalInfo& rival, const Members& members,
                                 const Places& places, std::int64_t endedAt) const {
    PastWar war{.LeagueID = rival.EventID,
                .RivalName = rival.ClanName,
                .RivalTag = rival.ClanTag,
                .Time = endedAt,
                .Points = PointsOf(members, places),
                .RivalPoints = PointsOf(rival.m_ActiveMemberInfoList, rival.Places),
                .WarRating = wars.Rating()};
    for (const WarMemberScore& score : ScoresOf(members, places)) war.Members[score.userName] = score.points;
    const double change = WarScores::Of(war.WarRating, rival.WarRating).DeltaRating(war.Result());
    wars.LastCompletedRating = std::max(1.0, war.WarRating + change);
    wars.History.insert(wars.History.begin(), war);
    wars.History.resize(std::min(wars.History.size(), std::size_t(WarPersistentData::Kept)));
}

bool WarPersistentData::Has(const std::string& league) const {
    return std::ranges::count(History, league, &PastWar::LeagueID) > 0;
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
    AddCashFor(items, isWon ? PrizeMinutes::OfEvent : PrizeMinutes::OfSession);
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
