#include "player/store/StoreCustomer.h"

#include <algorithm>

#include "core/GameClock.h"
#include "engine/base/Text.h"
#include "player/AccountLevel.h"
#include "player/PlayerData.h"
#include "player/store/StoreRecords.h"

StoreCustomer StoreCustomer::Now() {
    constexpr std::int64_t day = 86400;
    StoreCustomer customer;
    customer.now = GameClock::Seconds();
    customer.level = AccountLevel::OfPlayer();
    customer.player = PlayerData::Instance;
    if (const PlayerData* player = customer.player) {
        std::int64_t installed = ParseLong(player->m_intallDate, customer.now);
        installed = std::min(installed, customer.now);  // the clock may have been ahead at the installation
        customer.installDays = int(customer.now / day - installed / day);
        customer.amountSpent = player->m_totalAmountSpent;
        customer.countryTier = player->m_countryTier;
    }
    if (const StoreRecords* records = StoreRecords::Instance) {
        customer.purchases = records->m_StoreData.Get();
        customer.subscriptions = records->m_SubscriptionData.Get();
    }
    return customer;
}
