#pragma once
#include <cstdint>
#include <deque>
#include <map>
#include <string>

#include "engine/scene/Component.h"
#include "online/clan/ClanChange.h"
#include "online/service/QV_AsyncTopic.h"

// Changes the data that all members of the player's alliance share, one change after the other.
class QV_AsyncClanData : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncClanData> Instance;

    void Change(ClanChange change);
    // Also works if this device doesn't know that it holds the lock, because the answer may have been lost.
    static void ReleaseLock(Text key, Callback<bool> done = {});
    // The latest time at which the lock that this device keeps ends. 0 if it keeps no such lock.
    std::int64_t KeptUntil(Text key) const;

    void Created() override;
    void Update() override;

private:
    void SignedOut() override;
    Routine MakeChanges();
    Routine RenewLocks();
    std::deque<ClanChange> changes_;
    struct KeptLock {
        std::int64_t until;
        std::string clan;
        bool Holds() const;
    };
    std::map<std::string, KeptLock> kept_;
    RoutineId changing_, renewing_;
    bool isDeleting_ = false;
    std::int64_t deletesAfter_ = 0;
};
