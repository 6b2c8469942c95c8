#include "economy/store/StoreCustomer.h"

#include <algorithm>

#include "characters/GameParts.h"
#include "core/GameClock.h"
#include "economy/store/StoreDataProgression.h"
#include "economy/store/StoreRecords.h"
#include "economy/store/StoreSubscriptionSaveData.h"
#include "engine/base/Text.h"
#include "save/PlayerData.h"

StoreCustomer StoreCustomer::Now() {
    constexpr std::int64_t day = 86400;
    StoreCustomer customer;
    customer.now = GameClock::Seconds();
    customer.level = GameParts::AccountLevel();
    customer.player = PlayerData::Instance;
    if (const PlayerData* player = customer.player) {
        std::int64_t installed = ParseLong(player->m_intallDate, customer.now);
        installed = std::min(installed, customer.now);  // the clock may have been ahead then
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
