#include "economy/InboxMessage.h"

#include "characters/CharacterTypes.h"
#include "config/inbox/Inbox.h"
#include "core/GameClock.h"
#include "core/TextRecord.h"
#include "economy/BoostTypes.h"
#include "economy/Currency.h"
#include "economy/GachaTypes.h"
#include "progression/MatchTypes.h"

namespace {

template <class E>
std::string Name(int value) {
    return IsDefined(E(value)) ? std::string(NameOf(E(value))) : std::to_string(value);
}

// The enumeration that names a category's sub-types, handed to `use`; `none` where it has none.
template <class None, class Use>
None WithType1(eItemCategory category, None none, Use use) {
    switch (category) {
        case eItemCategory::CHARACTERS:
            return use(eCharacterNames());
        case eItemCategory::CHAR_LEVELUP_MATERIAL:
        case eItemCategory::CHAR_RANKUP_MATERIAL:
            return use(eTierType());
        case eItemCategory::HEAL_REVIVE_KIT:
            return use(eHealKitType());
        case eItemCategory::BOOSTS:
            return use(eBoostID());
        case eItemCategory::GACHA:
        case eItemCategory::GACHA_SHARDS:
            return use(GachaType());
        case eItemCategory::ENERGY_REFILLS:
            return use(eEnergyRefillsTypes());
        case eItemCategory::OVERDRIVE_MATERIAL:
        case eItemCategory::SKILL_MATERIAL_SMASH:
        case eItemCategory::SKILL_MATERIAL_STYLE:
        case eItemCategory::SKILL_MATERIAL_STEAL:
            return use(eRarity());
        case eItemCategory::ALLIANCE_HEAL_REVIVE_KIT:
            return use(eAllianceHealKitType());
        case eItemCategory::AUTO_WIN_TICKET:
            return use(eDifficulty());
        case eItemCategory::CHAR_OUTFIT:
            return use(eCharOutFitIDs());
        case eItemCategory::ALLIANCE_POINT_MULTIPLIER:
            return use(eAlliancePointMultiplierItemType());
        case eItemCategory::VERSUS_BOOST:
            return use(eVSBoostID());
        case eItemCategory::GACHA_SHARED_KEYS:
            return use(eGachaSharedKeysType());
        case eItemCategory::SEASON_PASS:
        case eItemCategory::GACHA_REROLL:
            return use(eSeasonPassType());
        default:
            return none;
    }
}

template <class None, class Use>
None WithType2(eItemCategory category, None none, Use use) {
    switch (category) {
        case eItemCategory::CHARACTERS:
            return use(eRarity());
        case eItemCategory::CHAR_RANKUP_MATERIAL:
            return use(eRankUpMaterialTypes());
        case eItemCategory::CHAR_LEVELUP_MATERIAL:
        case eItemCategory::OVERDRIVE_MATERIAL:
        case eItemCategory::SKILL_MATERIAL_SMASH:
        case eItemCategory::SKILL_MATERIAL_STYLE:
        case eItemCategory::SKILL_MATERIAL_STEAL:
            return use(eCharacterColors());
        case eItemCategory::ENERGY_REFILLS:
            return use(eEnergyMode());
        default:
            return none;
    }
}

int ReadName(eItemCategory category, const std::string& text, auto with) {
    return with(category, -1, [&]<class E>(E) {
        bool first = text.empty() && category == eItemCategory::ENERGY_REFILLS;
        return first ? 0 : Number(ParseEnum(text, E(-1)));
    });
}

}  // namespace

// Gift?, ends?, address, its name, gifts, screen, that button's text, product.
InboxMessage::InboxMessage(engine::Ptr<InboxSystem::Reward> reward) : m_RefRewardMsg(std::move(reward)) {
    const std::string& data = m_RefRewardMsg->rewardData;
    auto fields = Split(data, ",");
    fields.resize(std::max<std::size_t>(fields.size(), 8));
    m_bIsTimerActive = fields[1].find("YES") != std::string::npos && m_RefRewardMsg->expiredTimeStamp > 0;
    m_URL = fields[2], m_URLText = fields[3];
    m_isInvite = data.find("ALLIANCE_INVITE_PREFIX") != std::string::npos;
    if (!m_isInvite) m_RewardItem = ReadRewards(data);
    if (auto target = UIFeedNavigation(ParseInt(fields[5], 0)); IsDefined(target)) navigate = target;
    m_buttonName = Trim(fields[6]), m_productId = Trim(fields[7]);
}

std::vector<InboxMessage> InboxMessage::All() {
    std::vector<InboxMessage> messages;
    for (const auto& reward : Inbox::RefreshLocalInboxData(GameClock::Seconds() * 1000)) messages.emplace_back(reward);
    std::ranges::reverse(messages);
    return messages;
}

int InboxMessage::CountUnread() {
    return int(std::ranges::count_if(All(), [](auto& message) { return !message.m_RefRewardMsg->IsRewardVisited(); }));
}

void InboxMessage::Push(const std::string& title, const std::string& text, const std::vector<RewardItem>& rewards,
                        std::int64_t endTimeStamp, const std::string& uniqueID) {
    std::int64_t now = GameClock::Seconds() * 1000;
    if (!uniqueID.empty())
        for (const auto& present : Inbox::RefreshLocalInboxData(now))
            if (present->uniqueIdForDev == uniqueID) return;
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
    if (category == eItemCategory::CURRENCY) return Currency::GetCurrencyStringFromSubtype(type1);
    return WithType1(category, std::string(), [&]<class E>(E) { return Name<E>(type1); });
}
std::string InboxMessage::GetType2(eItemCategory category, int type2) {
    bool unknown = category == eItemCategory::ENERGY_REFILLS && (type2 < 0 || type2 >= Number(eEnergyMode::MAX));
    return WithType2(category, std::string(), [&]<class E>(E) { return Name<E>(unknown ? 0 : type2); });
}
int InboxMessage::ReadType1(eItemCategory category, const std::string& name) {
    if (category == eItemCategory::CURRENCY) return Currency::GetCurrencyIntTypeFromStringVal(name);
    return ReadName(category, name, [](auto... all) { return WithType1(all...); });
}
int InboxMessage::ReadType2(eItemCategory category, const std::string& name) {
    return ReadName(category, name, [](auto... all) { return WithType2(all...); });
}
std::string InboxMessage::PackRewards(const std::vector<RewardItem>& rewards) {
    std::vector<std::string> items;
    for (const RewardItem& item : rewards)
        items.push_back(TextRecord::Join(";", NameOf(item.m_ItemCategory),
                                         GetType1(item.m_ItemCategory, item.m_subType1),
                                         GetType2(item.m_ItemCategory, item.m_subType2), item.m_quantity));
    return engine::Join(items, "~");
}

std::vector<RewardItem> InboxMessage::ReadRewards(const std::string& rewardData) {
    std::vector<RewardItem> rewards;
    auto fields = Split(rewardData, ",");
    if (fields.size() < 5 || fields[0].find("YES") == std::string::npos) return rewards;
    for (const std::string& text : Split(fields[4], "~")) {
        auto item = Split(text, ";");
        if (item.size() < 4) continue;
        auto category = ParseEnum(item[0], eItemCategory::NONE);
        int quantity = ParseInt(item[3], 0);
        if (category == eItemCategory::NONE || quantity < 1) continue;
        rewards.emplace_back(category, ReadType1(category, item[1]), ReadType2(category, item[2]), quantity);
    }
    return rewards;
}
