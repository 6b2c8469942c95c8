#pragma once
#include <cstdint>

#include "config/TieredCountry.h"

class PlayerData;
class StoreDataItem;
class StoreDataProgression;
class StoreSubscriptionSaveData;

// The player as the store sees him, at one moment. What is for sale, how long and for how much follows from this and
// from the product alone.
struct StoreCustomer {
    static StoreCustomer Now();  // of the running game
    // Whether a sponsor's film brings this product, now or later. Whoever shows films sets it.
    static inline bool (*HasFilm)(const StoreDataItem&) = nullptr;

    std::int64_t now = 0;  // seconds since 1970
    int level = 1;
    int installDays = 0;     // since the game was installed
    double amountSpent = 0;  // of real money
    eTierOfCountry countryTier = eTierOfCountry::DEFAULT;
    const PlayerData* player = nullptr;                        // his robots
    const StoreDataProgression* purchases = nullptr;           // none: he has bought nothing
    const StoreSubscriptionSaveData* subscriptions = nullptr;  // none: he has none
};
