#include "economy/RwdData.h"

#include "economy/InboxMessage.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_LeagueConfigs.h"
#include "progression/events/EventData.h"

RwdData::RwdData(const Json& entry)
    : conditions(RwdCondition::ReadAll(entry["cond"].Text())), coop_id(Trim(entry["coop_id"].Text())) {
    auto add = [this](const Json& reward) {
        RewardItem item = ParseReward(reward);
        if (item.m_ItemCategory != eItemCategory::NONE) rewards.push_back(std::move(item));
    };
    for (const Json& reward : entry["rwds"].Items()) add(reward);
    add(entry["rwd"]);
}

RewardItem RwdData::ParseReward(const Json& reward) {
    auto category = ParseEnum(ToUpper(Trim(reward["rwItem"].Text())), eItemCategory::NONE);
    if (!IsDefined(category) || category == eItemCategory::MAX) category = eItemCategory::NONE;
    RewardItem item(category, -1, -1, reward["qty"].Int());
    std::string type2 = Trim(reward["subType2"].Text());
    item.m_subType1 = InboxMessage::ReadType1(category, Trim(reward["subType1"].Text()));
    // A kit without a word gives its percentage.
    if (category == eItemCategory::HEAL_REVIVE_KIT)
        item.m_subType2 = Number(ParseEnum(type2, eHealKitValueType::HEALTH_PERCENTAGE));
    else item.m_subType2 = InboxMessage::ReadType2(category, type2);
    item.m_group = Trim(reward["group"].Text());
    return item;
}

bool RwdData::IsScoreEligible(double score, double& scoreReq) const {
    scoreReq = -1;
    for (const RwdCondition& condition : conditions) {
        if (!condition.IsScoreRanking() || condition.IsEligible(score)) continue;
        scoreReq = condition.limit;
        return false;
    }
    return true;
}

std::string RwdData::PackRewards(const std::vector<RewardItem>& rewards) {
    std::string text;
    for (const RewardItem& item : rewards) text += item.Pack() + "#";
    return text;
}
std::vector<RewardItem> RwdData::UnPackRewards(std::string_view text) {
    std::vector<RewardItem> rewards;
    for (const std::string& item : Split(text, '#'))
        if (!item.empty()) rewards.emplace_back(item);
    return rewards;
}

void RewardEligibility::Load(const Json& rules) {
    if (rules.Items().empty()) return;
    eligibility.clear();
    for (const Json& rule : rules.Items())
        eligibility.push_back(
            {Trim(rule["rewards"].Text()), Trim(rule["lb_tag"].Text()), RwdCondition::ReadAll(rule["cond"].Text())});
}

bool RewardEligibility::IsEligible(const EventData& event, const std::string& lb_id) const {
    static const std::pair<std::string_view, EventBoard> tables[] = {{"rankRewards", EventBoard::Ranked},
                                                                     {"allianceRewards", EventBoard::Alliance},
                                                                     {"progressRewards", EventBoard::Progress},
                                                                     {"generalRewards", EventBoard::General},
                                                                     {"fightRewards", EventBoard::Fight}};
    if (lb_id.empty()) return false;
    for (const Rule& rule : eligibility) {
        auto table = std::ranges::find(tables, rule.rewards, &std::pair<std::string_view, EventBoard>::first);
        if (table == std::end(tables) || event.Role(table->second).lb_id != lb_id) continue;
        if (rule.conditions.empty()) return true;
        RwdStanding standing;
        auto board = event.GetLeaderboardWith_lb_tag(rule.lb_tag);
        if (board && board->gameScores && board->gameScores->you && board->gameScores->you->DidPlayed()) {
            const QV_GameScore& you = *board->gameScores->you;
            standing = {nullptr, double(you.rank), you.score, board->gameScores->totalEntries};
        }
        return AreMet(rule.conditions, standing);
    }
    return true;  // nothing guards that board
}
