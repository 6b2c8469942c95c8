#include "player/items/RwdData.h"

#include <algorithm>

#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "core/TextRecord.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "player/items/InboxMessage.h"
#include "player/items/PrizeWorth.h"

RwdData::RwdData(const Json& entry)
    : conditions(RwdCondition::ReadAll(entry["cond"].Text())), coop_id(Trim(entry["coop_id"].Text())) {
    auto add = [this](const Json& reward) {
        RewardItem item = ParseReward(reward);
        if (item.m_ItemCategory != eItemCategory::NONE) rewards.push_back(GrownPrize(item));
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
    // A kit without a value type heals by a percentage.
    if (category == eItemCategory::HEAL_REVIVE_KIT)
        item.m_subType2 = Number(ParseEnum(type2, eHealKitValueType::HEALTH_PERCENTAGE));
    else if (category == eItemCategory::ALLIANCE_HEAL_REVIVE_KIT)
        item.m_subType2 = Number(ParseEnum(type2, eAllianceHealKitValueType::ALLIANCE_HEALTH_PERCENTAGE));
    else item.m_subType2 = InboxMessage::ReadType2(category, type2);
    item.m_group = Trim(reward["group"].Text());
    return item;
}

float RwdData::ShareReachedBy(double score) const {
    return float(std::clamp(score / std::max(Limit(), 1.0), 0.0, 1.0));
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
    return TextRecord::PackList(rewards, "#", "7;");
}
std::vector<RewardItem> RwdData::UnPackRewards(std::string_view text) {
    std::vector<RewardItem> rewards;
    TextRecord::LoadList(text, rewards, "#", "7;");
    return rewards;
}
