#include "player/items/InboxMessage.h"

#include <algorithm>
#include <optional>

#include "config/GameSwitches.h"
#include "config/GameVariables.h"
#include "config/inbox/Inbox.h"
#include "core/CharacterTypes.h"
#include "core/Currency.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "engine/base/Text.h"
#include "online/frontend/PlayerNames.h"
#include "player/items/ItemNumbers.h"

// False for members such as MAX, which only mark the end of their enumeration.
static bool IsThing(ItemNumbers::Table table, int number) {
    const auto* member = table().Find(number);
    return !member || (member->name != "MAX" && member->name != "MAX_COUNT" && member->name != "LAST");
}

static int ReadName(eItemCategory category, bool isFirst, const std::string& text) {
    const ItemNumbers* numbers = ItemNumbers::Of(category);
    ItemNumbers::Table table = !numbers ? nullptr : isFirst ? numbers->first : numbers->second;
    int number = -1;
    if (!table) return number;
    // An energy refill without a name gives single points of energy.
    if (text.empty() && category == eItemCategory::ENERGY_REFILLS) return 0;
    const auto* member = table().Find(std::string_view(text));
    if (member) number = member->value;
    if (member || engine::ParseEnumNumber(text, number)) return IsThing(table, number) ? number : -1;
    const bool isOfOneKind =
        category == eItemCategory::ALLIANCE_POINT_MULTIPLIER || category == eItemCategory::GACHA_SHARED_KEYS;
    return isOfOneKind ? 0 : -1;
}

// Invitations to an alliance that the developers send have ten fields, separated by "`". They begin with
// "ALLIANCE_INVITE_PREFIX", and the ninth field is the id.
static std::string InviteId(const std::string& data) {
    auto fields = Split(data.substr(data.find("ALLIANCE_INVITE_PREFIX")), "`");
    return fields.size() == 10 ? Trim(fields[8]) : std::string();
}

// The message's data has fields, separated by commas: whether it is a gift, whether it ends, a web address, the label
// of the address, the gifts, a screen, the label of the button that opens the screen, a product, and whether the
// product is explained at once.
InboxMessage::InboxMessage(engine::Ptr<InboxSystem::Reward> reward) : m_RefRewardMsg(std::move(reward)) {
    const std::string& data = m_RefRewardMsg->rewardData;
    auto fields = Split(data, ",");
    fields.resize(std::max<std::size_t>(fields.size(), 9));
    m_bIsTimerActive = fields[1].find("YES") != std::string::npos && m_RefRewardMsg->expiredTimeStamp > 0;
    m_URL = fields[2], m_URLText = fields[3];
    m_isInvite = data.find("ALLIANCE_INVITE_PREFIX") != std::string::npos;
    if (!m_isInvite) m_RewardItem = ReadRewards(data), m_isForNewerGame = HasUnknownRewards(data);
    for (const std::string& item : Split(fields[4], "~"))
        if (auto gift = Split(item, ";"); gift.size() > 1 && Trim(gift[0]) == "INBOX_PROGRESSION")
            version = Trim(gift[1]);
    if (auto target = UIFeedNavigation(ParseInt(fields[5], 0)); IsDefined(target)) navigate = target;
    m_buttonName = Trim(fields[6]), m_productId = Trim(fields[7]);
    m_showPopup = fields[8].find("YES") != std::string::npos;
    if (std::string id = m_isInvite ? InviteId(data) : ""; !id.empty())
        m_productId = id, m_buttonName = "k_ALLIANCE_INVITE_LOOK";
}

bool InboxMessage::IsClaimed() const { return RewardValid() && m_RefRewardMsg->IsRewardVisited(); }
bool InboxMessage::CanClaim() const { return RewardValid() && !IsClaimed() && !m_isForNewerGame; }
bool InboxMessage::CanClaimAt(std::int64_t seconds) const {
    const std::int64_t end = m_RefRewardMsg->expiredTimeStamp;
    return CanClaim() && (end < 0 || seconds * 1000 <= end);
}
void InboxMessage::ForgetClaimed() {
    for (const InboxMessage& message : All())
        if (message.IsClaimed()) message.m_RefRewardMsg->SetIsRewardCollected(true);
}

// Alliances show members by the names that they have chosen, so players without a chosen name can't join by invitation.
bool InboxMessage::TakesInvites() {
    const bool isNamed = PlayerNames::IsNoTGuest() && !PlayerNames::IsUserWithArbitraryUserName();
    return isNamed && GameSwitches::Now().AllianceModeValid() && GameVariables::Instance().m_allianceData.EnableInvites;
}

std::vector<InboxMessage> InboxMessage::All() {
    const Inbox::Rewards rewards = Inbox::RefreshLocalInboxData();
    std::vector<InboxMessage> messages(rewards.rbegin(), rewards.rend());
    if (!InboxMessage::TakesInvites()) std::erase_if(messages, &InboxMessage::m_isInvite);
    return messages;
}

// Counts only messages that the player can find in the inbox.
int InboxMessage::CountUnread() {
    return int(std::ranges::count_if(All(), [](auto& message) { return !message.m_RefRewardMsg->IsRewardVisited(); }));
}

int InboxMessage::CountGifts() { return int(std::ranges::count_if(All(), &InboxMessage::CanClaim)); }

static bool PushMessage(const std::string& title, const std::string& text, const std::string& data,
                        std::int64_t endTimeStamp, const std::string& uniqueID) {
    if (!uniqueID.empty())
        for (const auto& present : Inbox::RefreshLocalInboxData())
            if (present->uniqueIdForDev == uniqueID) return false;
    auto message = engine::Make<InboxSystem::Reward>();
    message->rewardName = title;
    message->description = text;
    message->uniqueIdForDev = uniqueID;
    message->rewardData = data;
    message->npc_icon_url = GameVariables::Instance().InboxMessageURL;
    if (endTimeStamp > 0)
        message->createdTimeStamp = GameClock::Seconds() * 1000, message->expiredTimeStamp = endTimeStamp;
    return Inbox::PushLocalRewardToInbox(message);
}

void InboxMessage::Push(const std::string& title, const std::string& text, const std::vector<RewardItem>& rewards,
                        std::int64_t endTimeStamp, const std::string& uniqueID) {
    std::string data = rewards.empty() ? "NO," : "YES,";
    data += endTimeStamp < 1 ? (rewards.empty() ? "NO,,," : ",,,") : "YES,,,";
    PushMessage(title, text, rewards.empty() ? data : data + PackRewards(rewards), endTimeStamp, uniqueID);
}

std::int64_t InboxMessage::EndOfNews() {
    const int hours = GameVariables::Instance().InboxMessageExpiryTimeInHrs;
    return hours > 0 ? (GameClock::Seconds() + std::int64_t(hours) * 3600) * 1000 : 0;
}

bool InboxMessage::PushInvite(const std::string& title, const std::string& text, std::int64_t endTimeStamp,
                              const std::string& inviteId) {
    return PushMessage(title, text, "NO,YES,,,ALLIANCE_INVITE_PREFIX,,k_ALLIANCE_INVITE_LOOK," + inviteId, endTimeStamp,
                       inviteId);
}

void InboxMessage::HaveRead(const std::string& uniqueID) {
    for (const auto& message : Inbox::RefreshLocalInboxData())
        if (message->uniqueIdForDev == uniqueID) message->SetIsRewardVisited(true);
}

std::string InboxMessage::GetType1(eItemCategory category, int type1) {
    if (category == eItemCategory::CURRENCY) return Currency::GetCurrencyStringFromSubtype(type1);
    const ItemNumbers* numbers = ItemNumbers::Of(category);
    return numbers ? ItemNumbers::Name(numbers->first, type1) : std::string();
}
std::string InboxMessage::GetType2(eItemCategory category, int type2) {
    bool unknown = category == eItemCategory::ENERGY_REFILLS && (type2 < 0 || type2 >= Number(eEnergyMode::MAX));
    const ItemNumbers* numbers = ItemNumbers::Of(category);
    return numbers && numbers->second ? ItemNumbers::Name(numbers->second, unknown ? 0 : type2) : std::string();
}
int InboxMessage::ReadType1(eItemCategory category, const std::string& name) {
    if (category == eItemCategory::CURRENCY) return Currency::GetCurrencyIntTypeFromStringVal(name);
    return ReadName(category, true, name);
}
int InboxMessage::ReadType2(eItemCategory category, const std::string& name) { return ReadName(category, false, name); }
std::string InboxMessage::PackRewards(const std::vector<RewardItem>& rewards) {
    std::vector<std::string> items;
    for (const RewardItem& item : rewards)
        items.push_back(fmt::format("{};{};{};{}", NameOf(item.m_ItemCategory),
                                    GetType1(item.m_ItemCategory, item.m_subType1),
                                    GetType2(item.m_ItemCategory, item.m_subType2), item.m_quantity));
    return engine::Join(items, "~");
}

// The four fields of each item: category, two names, quantity.
static std::vector<std::vector<std::string>> ItemsIn(const std::string& rewardData) {
    std::vector<std::vector<std::string>> items;
    auto fields = Split(rewardData, ",");
    if (fields.size() < 5 || fields[0].find("YES") == std::string::npos) return items;
    for (const std::string& text : Split(fields[4], "~"))
        if (auto item = Split(text, ";"); item.size() >= 4 && ParseInt(item[3], 0) > 0) items.push_back(item);
    return items;
}

// Returns nothing if this version of the game doesn't know the item.
static std::optional<RewardItem> ReadItem(const std::vector<std::string>& item) {
    const auto category = ParseEnum(item[0], eItemCategory::NONE);
    const ItemNumbers* numbers = ItemNumbers::Of(category);
    const std::string first = Trim(item[1]), second = Trim(item[2]);
    const int type1 = InboxMessage::ReadType1(category, first), type2 = InboxMessage::ReadType2(category, second);
    auto isUnknown = [](const std::string& name, int type) { return type < 0 && !name.empty() && name != "-1"; };
    if (category == eItemCategory::NONE) return {};
    if ((numbers || category == eItemCategory::CURRENCY) && isUnknown(first, type1)) return {};
    if (numbers && numbers->second && isUnknown(second, type2)) return {};
    return RewardItem(category, type1, type2, ParseInt(item[3], 0));
}

std::vector<RewardItem> InboxMessage::ReadRewards(const std::string& rewardData) {
    std::vector<RewardItem> rewards;
    for (const auto& item : ItemsIn(rewardData))
        if (auto reward = ReadItem(item)) rewards.push_back(*reward);
    return rewards;
}
bool InboxMessage::HasUnknownRewards(const std::string& rewardData) {
    return std::ranges::any_of(ItemsIn(rewardData), [](auto& item) { return !ReadItem(item); });
}
