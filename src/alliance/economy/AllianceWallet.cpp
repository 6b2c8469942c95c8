#include "alliance/economy/AllianceWallet.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanWallet.h"
#include "online/records/QV_Player.h"
#include "player/items/ServerWallet.h"

std::int64_t AllianceWallet::Balance(eCurrency currency) {
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    return clan ? std::int64_t(clan->wallet->GetValue(ServerWallet::KeyOf(currency))) : 0;
}

// Returns the most that a treasury holds, or null for a currency that it doesn't take, such as that of an event.
static const std::int64_t* LimitOf(eCurrency currency) {
    const WALLET_DATA& rules = GameVariables::Instance().PlayerWallet;
    switch (currency) {
        case eCurrency::Gold:
            return &rules.GoldMax;
        case eCurrency::Cash:
            return &rules.CashMax;
        case eCurrency::Mettle:
            return &rules.LoyaltyMax;
        case eCurrency::MatchChips:
        case eCurrency::Respect:
            return &rules.RespectMax;
        default:
            return nullptr;
    }
}

std::int64_t AllianceWallet::Room(eCurrency currency) {
    const std::int64_t* limit = LimitOf(currency);
    return std::max<std::int64_t>(0, (limit ? *limit : 0) - Balance(currency));
}

eCurrency AllianceWallet::GetInsufficientCurrency(const Costs& costs) {
    for (const Currency& cost : costs)
        if (LimitOf(cost.Type) && double(cost.Amount) > double(Balance(cost.Type))) return cost.Type;
    return eCurrency::None;
}

bool AllianceWallet::MaySpend() {
    Ptr<QV_Player> player = QV_SignedIn::Player();
    return player && (player->clanRole == ::ClanRole::owner || player->clanRole == ::ClanRole::co_leader);
}

void AllianceWallet::AttemptDebit(const Costs& costs, ClanChange purchase) {
    if (!MaySpend() || GetInsufficientCurrency(costs) != eCurrency::None) return purchase.done(ClanChange::Failed);
    for (const Currency& cost : costs)
        if (LimitOf(cost.Type) && cost.Amount > 0) purchase.cost[ServerWallet::KeyOf(cost.Type)] += double(cost.Amount);
    QV_AsyncClanData::Instance->Change(std::move(purchase));
}
