#include "alliance/economy/AllianceWallet.h"

#include <algorithm>

#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanWallet.h"
#include "online/records/QV_Player.h"
#include "player/items/CurrencyKind.h"
#include "player/items/ServerWallet.h"

std::int64_t AllianceWallet::Balance(eCurrency currency) {
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    return clan ? std::int64_t(clan->wallet->GetValue(ServerWallet::KeyOf(currency))) : 0;
}

// A price in a currency that the treasury can't hold costs it nothing.
static bool IsPaid(eCurrency currency) {
    const CurrencyKind* kind = CurrencyKind::Find(currency);
    return kind && kind->treasuryLimit;
}

std::int64_t AllianceWallet::Room(eCurrency currency) {
    return std::max<std::int64_t>(0, CurrencyKind::Get(currency, &CurrencyKind::treasuryLimit) - Balance(currency));
}

eCurrency AllianceWallet::GetInsufficientCurrency(const Costs& costs) {
    for (const Currency& cost : costs)
        if (IsPaid(cost.Type) && double(cost.Amount) > double(Balance(cost.Type))) return cost.Type;
    return eCurrency::None;
}

bool AllianceWallet::MaySpend() {
    Ptr<QV_Player> player = QV_SignedIn::Player();
    return player && (player->clanRole == ::ClanRole::owner || player->clanRole == ::ClanRole::co_leader);
}

void AllianceWallet::AttemptDebit(const Costs& costs, ClanChange purchase) {
    if (!MaySpend() || GetInsufficientCurrency(costs) != eCurrency::None) return purchase.done(ClanChange::Failed);
    for (const Currency& cost : costs)
        if (IsPaid(cost.Type) && cost.Amount > 0) purchase.cost[ServerWallet::KeyOf(cost.Type)] += double(cost.Amount);
    QV_AsyncClanData::Instance->Change(std::move(purchase));
}
