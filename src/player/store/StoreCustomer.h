#pragma once
#include <cstdint>

#include "config/TieredCountry.h"

class PlayerData;
class StoreDataItem;
class StoreDataProgression;
class StoreSubscriptionSaveData;

// The player's data that decide which products are for sale, for how long, and for how much.
struct StoreCustomer {
    static StoreCustomer Now();
    // Whether the player can get this product for watching a sponsor's film, now or later.
    static inline bool (*HasFilm)(const StoreDataItem&) = nullptr;

    std::int64_t now = 0;  // seconds since 1970
    int level = 1;
    int installDays = 0;  // days since the game was installed
    double amountSpent = 0;
    eTierOfCountry countryTier = eTierOfCountry::DEFAULT;
    const PlayerData* player = nullptr;
    const StoreDataProgression* purchases = nullptr;           // null: nothing bought yet
    const StoreSubscriptionSaveData* subscriptions = nullptr;  // null: no subscriptions
};
