#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "core/GameClock.h"
#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class QV_Clan;

// A change of what all members of the player's alliance share, made by one of them at a time: the service gives a lock,
// the data are read anew, `change` looks at them in QV_Clan::savedData and says what to write, the lock goes back. The
// other members' games then read the same keys by themselves.
struct ClanChange {
    enum Outcome {
        Written,
        Unneeded,
        Taken,  // another member has the lock: QV_Clan::locks knows who
        Failed,
        Lost,  // no answer came: what was to be bought may be there, and paid
    };

    std::string lock;                                        // its key, which need not be one of the data
    std::vector<std::string> keys;                           // that are read first; none: all
    Callback<const QV_Clan&, TextMap& /*to write*/> change;  // an empty value deletes its key
    Callback<Outcome> done = {};
    std::int64_t seconds = 120;  // that the lock lasts at most: longer than the slowest reading and writing
    // What the alliance's treasury pays for it in the same step, by the service's names: AllianceWallet::AttemptDebit.
    OrderedMap<std::string, double> cost = {};
    bool keeps = false;                         // the lock stays, until somebody calls ReleaseLock or it has run out
    bool yields = false;                        // what another member holds is left alone at once
    std::int64_t asked = GameClock::Seconds();  // from here its seconds count: others may have been told the end
    std::string clan = {};                      // whose data; QV_AsyncClanData notes it
};
