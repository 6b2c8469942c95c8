#pragma once
#include <cstdint>
#include <deque>
#include <map>
#include <string>

#include "engine/scene/Component.h"
#include "online/clan/ClanChange.h"
#include "online/service/QV_AsyncTopic.h"

// Changes the data that all members of the player's alliance share, one change after the other. QV_Clan::savedData is
// this device's copy. The calls are in ClanDataCalls.h.
class QV_AsyncClanData : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncClanData> Instance;

    // Changes the shared data under a lock, because other members may change them at the same time.
    void Change(ClanChange change);
    // Also works if this device doesn't know that it holds the lock, because the answer may have been lost. The service
    // never releases another member's lock.
    static void ReleaseLock(Text key, Callback<bool> done = {});
    // When the lock that this device keeps ends at the latest; 0: it keeps no such lock.
    std::int64_t KeptUntil(Text key) const;

    void Created() override;
    void Update() override;

private:
    void SignedOut() override;
    Routine MakeChanges();
    Routine RenewLocks();
    std::deque<ClanChange> changes_;  // waiting changes
    struct KeptLock {
        std::int64_t until;
        std::string clan;
        bool Holds() const;  // the lock hasn't ended, and the player is still in the alliance that it belongs to
    };
    std::map<std::string, KeptLock> kept_;
    RoutineId changing_, renewing_;
    bool isDeleting_ = false;        // the alliance's expired rewards are being deleted
    std::int64_t deletesAfter_ = 0;  // time of the next try to delete them, in seconds since 1970
};
