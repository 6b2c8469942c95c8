#include "hub/LocalRewardPush.h"

#include <utility>
#include <vector>

#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "core/PerRun.h"
#include "core/StoreTypes.h"
#include "engine/base/Text.h"
#include "player/PlayerData.h"
#include "player/items/InboxMessage.h"
#include "player/store/StoreCustomer.h"

namespace {

using Payload = std::vector<std::string>;
enum Field : std::size_t {
    Id,
    From,
    Until,
    Installed,
    Level = 5,
    Type = 7,
    Spent,
    Tiers = 10,
    Gift,
    Title,
    Info,
    Count
};

bool IsWithin(double value, const Payload& payload, std::size_t first) {
    int from = ParseInt(payload[first], 0), to = ParseInt(payload[first + 1], 0);
    return (from == -1 || value >= from) && (to == -1 || value <= to);
}

bool IsValidTier(const StoreCustomer& player, const Payload& payload) {
    bool any = true;
    for (const std::string& name : Split(payload[Tiers], ";")) {
        if (Trim(name).empty()) continue;
        if (ParseEnum(Trim(name), eTierOfCountry::DEFAULT) == player.countryTier) return true;
        any = false;
    }
    return any;
}

bool IsValidPlayerType(const StoreCustomer& player, const Payload& payload) {
    auto type = ParseEnum(Trim(payload[Type]), ePlayerSpendingType::ALL);
    if (type == ePlayerSpendingType::NPU) return player.amountSpent <= 0;
    return type == ePlayerSpendingType::ALL ||
           (type == ePlayerSpendingType::PU && IsWithin(player.amountSpent, payload, Spent));
}

bool IsFor(const StoreCustomer& player, const Payload& payload) {
    bool isTime = ParseLong(payload[From], 0) <= player.now && player.now <= ParseLong(payload[Until], 0);
    return isTime && IsWithin(player.installDays, payload, Installed) && IsWithin(player.level, payload, Level) &&
           IsValidPlayerType(player, payload) && IsValidTier(player, payload);
}

}  // namespace

void LocalRewardPush::CheckForRewardAvailability() {
    static PerRun<bool> isChecked;
    if (!std::exchange(static_cast<bool&>(isChecked), true)) Offer(GameSwitches::Now().m_LocalRewardPush);
}

void LocalRewardPush::Offer(const std::string& campaign) {
    Payload payload = Split(campaign, ",");
    if (payload.size() != Count || !PlayerData::Instance) return;
    int id = ParseInt(payload[Id], 0);
    std::string key = "LPR_" + std::to_string(id), &known = PlayerData::Instance->m_localRewardPushKey;
    const std::string packed = "YES,,,," + payload[Gift];
    auto gifts = InboxMessage::ReadRewards(packed);
    if (id < 1 || key == known || gifts.empty() || !IsFor(StoreCustomer::Now(), payload)) return;
    if (InboxMessage::HasUnknownRewards(packed)) return;  // a newer version of the game gives them
    known = key;
    InboxMessage::Push(Localize(payload[Title]), Localize(payload[Info]), gifts);
}
