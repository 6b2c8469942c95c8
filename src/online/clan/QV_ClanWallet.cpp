#include "online/clan/QV_ClanWallet.h"

#include "online/clan/QV_Clan.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_SignedIn.h"

void QV_ClanWallet::Take(const Amounts& told) {
    for (auto& [currency, amount] : told) currencies[currency] = amount;
}

void QV_ClanWallet::Follow(const std::string& clanId, const QV_ClanWallet& now) {
    if (!QV_SignedIn::isPlayerValid() || !QV_SignedIn::Player()->IsJoinedToClan(clanId)) return;
    QV_ClanWallet& own = *QV_SignedIn::Clan()->wallet;
    own.Take(now.currencies);
    own.bookings = now.bookings;
    OnClanWalletUpdatedEvent();
}
