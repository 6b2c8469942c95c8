#include "progression/versus/VersusRewards.h"

#include <algorithm>
#include <cmath>

#include "config/GameVariables.h"
#include "config/iCDNZuvioJSON.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "core/VersusMode.h"
#include "player/items/PrizeWorth.h"
#include "player/items/RewardTables.h"
#include "progression/events/EventData.h"

static Reward DrawAll(const RewardList& list) {
    Reward reward(list.GetRewardItemList());
    for (RewardItem& item : reward.m_ItemList) item = GrownPrize(item), item.m_probability = 1;
    ReplaceSpareDrops(reward.m_ItemList);
    return reward;
}

Reward PvPRewardData::Draw(eVersusMode mode) {
    auto type = mode == eVersusMode::SINGLE ? ePVPRewardsType::PVP_1v1_Rewards : ePVPRewardsType::PVP_Tag_Rewards;
    PvPRewardData table;
    iCDNZuvioJSON::ReadInto(fmt::format("Reward/{}.txt", NameOf(type)), table);
    return DrawAll(table.m_RewardList);
}

Reward PvPRivalsRewardData::Draw(Part part) {
    PvPRivalsRewardData table;
    iCDNZuvioJSON::ReadInto("Reward/PvPRivalsRewards.txt", table);
    return std::size_t(part) < table.m_ListOfRewardList.size() ? DrawAll(table.m_ListOfRewardList[part]) : Reward();
}

// The points grow evenly from MinRating to MaxRating. Beyond these, they stay the same.
template <class Config>
static int PointsAt(const Config& config, float value) {
    float range = config.MaxRating - config.MinRating;
    float t = range != 0 ? std::clamp((value - config.MinRating) / range, 0.0f, 1.0f) : 0;
    return config.BaseRespectPoints + int(std::floor(std::lerp(config.PointsMin, config.PointsMax, t)));
}

int VersusRespect::OfSingle(float own, float opponent) {
    return PointsAt(GameVariables::Instance().m_PvP_1v1_Config, opponent - own);
}

int VersusRespect::OfRival(float own, float opponent) {
    return PointsAt(GameVariables::Instance().m_PvP_Rivals_Config, opponent - own);
}

int VersusRespect::OfTag(const Ptr<EventData>& event, float squad, int winStreak, int isDeathSquad, float boost) {
    const GameVariables& rules = GameVariables::Instance();
    float multiplier = EventData::GetMutiplierforTag(winStreak, event.Get(), isDeathSquad).Multiplier;
    if (event->IsSponsored()) return int(multiplier * float(rules.m_PVP_Tag_Config_Brisko.BaseRespectPoints));
    int points = PointsAt(event->m_TagPlayerCount == 3 ? rules.m_PvP_Tag_Config_3v3 : rules.m_PvP_Tag_Config, squad);
    return int(std::floor(multiplier * (1 + boost / 100) * float(points)));
}
