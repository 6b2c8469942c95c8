#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "core/GameClock.h"
#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class QV_Clan;

// A change of the data that all members of the player's alliance share, under a lock that only one member at a time can
// have. `change` looks at the data in QV_Clan::savedData and says what to write.
struct ClanChange {
    enum Outcome {
        Written,
        Unneeded,
        Taken,
        Failed,
        Lost,  // no answer came to a change that costs something: it may have been made and paid for
    };

    std::string lock;                                        // key of the lock; it needn't be a key of the data
    std::vector<std::string> keys;                           // keys to read first; empty: all
    Callback<const QV_Clan&, TextMap& /*to write*/> change;  // an empty value deletes its key
    Callback<Outcome> done = {};
    // Seconds for which the lock is held at the longest. They must suffice for reading and writing.
    std::int64_t seconds = 120;
    // What the alliance's treasury pays for the change, by the service's names of the currencies. Either the data are
    // written and this is paid, or neither happens.
    OrderedMap<std::string, double> cost = {};
    bool keeps = false;   // keeps the lock until somebody calls ReleaseLock or `seconds` are over
    bool yields = false;  // doesn't try again if another member has the lock
    // When the change was requested. The `seconds` of a lock that is kept count from here.
    std::int64_t asked = GameClock::Seconds();
    std::string clan = {};
};
