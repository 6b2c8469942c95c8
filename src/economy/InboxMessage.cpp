#include "economy/InboxMessage.h"

#include "characters/CharacterTypes.h"
#include "config/inbox/Inbox.h"
#include "core/GameClock.h"
#include "core/TextRecord.h"
#include "economy/Currency.h"
#include "economy/GachaTypes.h"
#include "progression/MatchTypes.h"

namespace {

template <class E>
std::string Name(int value) {
    return IsDefined(E(value)) ? std::string(NameOf(E(value))) : std::to_string(value);
}

}  // namespace

void InboxMessage::Push(const std::string& title, const std::string& text, const std::vector<RewardItem>& rewards,
                        std::int64_t endTimeStamp, const std::string& uniqueID) {
    if (!uniqueID.empty())
        for (const auto& present : Inbox::GetAllRewardList())
            if (present->uniqueIdForDev == uniqueID) return;
    std::int64_t now = GameClock::Seconds() * 1000;
    auto message = engine::Make<InboxSystem::Reward>();
    message->rewardName = title;
    message->description = text;
    message->uniqueIdForDev = uniqueID;
    // Whether there is a reward, and whether the message ends.
    if (rewards.empty()) message->rewardData = endTimeStamp < 1 ? "NO,NO,,," : "NO,YES,,,";
    else message->rewardData = (endTimeStamp < 1 ? "YES,,,," : "YES,YES,,,") + PackRewards(rewards);
    if (endTimeStamp > 0) message->createdTimeStamp = now, message->expiredTimeStamp = endTimeStamp;
    Inbox::PushLocalRewardToInbox(message, now);
}

std::string InboxMessage::GetType1(eItemCategory category, int type1) {
    switch (category) {
        case eItemCategory::CHARACTERS:
            return Name<eCharacterNames>(type1);
        case eItemCategory::CHAR_LEVELUP_MATERIAL:
        case eItemCategory::CHAR_RANKUP_MATERIAL:
            return Name<eTierType>(type1);
        case eItemCategory::CURRENCY:
            return Currency::GetCurrencyStringFromSubtype(type1);
        case eItemCategory::HEAL_REVIVE_KIT:
            return Name<eHealKitType>(type1);
        case eItemCategory::BOOSTS:
            return Name<eBoostID>(type1);
        case eItemCategory::GACHA:
        case eItemCategory::GACHA_SHARDS:
            return Name<GachaType>(type1);
        case eItemCategory::ENERGY_REFILLS:
            return Name<eEnergyRefillsTypes>(type1);
        case eItemCategory::OVERDRIVE_MATERIAL:
        case eItemCategory::SKILL_MATERIAL_SMASH:
        case eItemCategory::SKILL_MATERIAL_STYLE:
        case eItemCategory::SKILL_MATERIAL_STEAL:
            return Name<eRarity>(type1);
        case eItemCategory::ALLIANCE_HEAL_REVIVE_KIT:
            return Name<eAllianceHealKitType>(type1);
        case eItemCategory::AUTO_WIN_TICKET:
            return Name<eDifficulty>(type1);
        case eItemCategory::CHAR_OUTFIT:
            return Name<eCharOutFitIDs>(type1);
        case eItemCategory::ALLIANCE_POINT_MULTIPLIER:
            return Name<eAlliancePointMultiplierItemType>(type1);
        case eItemCategory::VERSUS_BOOST:
            return Name<eVSBoostID>(type1);
        case eItemCategory::GACHA_SHARED_KEYS:
            return Name<eGachaSharedKeysType>(type1);
        case eItemCategory::SEASON_PASS:
        case eItemCategory::GACHA_REROLL:
            return Name<eSeasonPassType>(type1);
        default:
            return {};
    }
}

std::string InboxMessage::GetType2(eItemCategory category, int type2) {
    switch (category) {
        case eItemCategory::CHARACTERS:
            return Name<eRarity>(type2);
        case eItemCategory::CHAR_RANKUP_MATERIAL:
            return Name<eRankUpMaterialTypes>(type2);
        case eItemCategory::CHAR_LEVELUP_MATERIAL:
        case eItemCategory::OVERDRIVE_MATERIAL:
        case eItemCategory::SKILL_MATERIAL_SMASH:
        case eItemCategory::SKILL_MATERIAL_STYLE:
        case eItemCategory::SKILL_MATERIAL_STEAL:
            return Name<eCharacterColors>(type2);
        case eItemCategory::ENERGY_REFILLS:
            return Name<eEnergyMode>(type2 >= 0 && type2 < Number(eEnergyMode::MAX) ? type2 : 0);
        default:
            return {};
    }
}

std::string InboxMessage::PackRewards(const std::vector<RewardItem>& rewards) {
    std::vector<std::string> items;
    for (const RewardItem& item : rewards)
        items.push_back(TextRecord::Join(";", NameOf(item.m_ItemCategory),
                                         GetType1(item.m_ItemCategory, item.m_subType1),
                                         GetType2(item.m_ItemCategory, item.m_subType2), item.m_quantity));
    return engine::Join(items, "~");
}
