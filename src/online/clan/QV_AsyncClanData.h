#pragma once
#include <cstdint>
#include <deque>
#include <map>
#include <string>

#include "engine/scene/Component.h"
#include "online/clan/ClanChange.h"
#include "online/service/QV_AsyncTopic.h"

// Changes of the data that all members of the player's alliance share, one after the other. QV_Clan::savedData is the
// copy on this device; ClanDataCalls.h has what can be asked about it.
class QV_AsyncClanData : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncClanData> Instance;
    static inline Event<const QV_Clan&> OnClanSavedDataEvent;  // the copy is newer now, no matter who asked

    // Data that others write as well is changed under a lock.
    void Change(ClanChange change);
    // For who has asked for it: also when this device doesn't know that it has it, since the answer may have been lost.
    // The service frees nobody else's.
    static void ReleaseLock(Text key, Callback<bool> done = {});
    std::int64_t KeptUntil(Text key) const;  // at most; 0: it isn't kept

private:
    void SignedOut() override;
    Routine MakeChanges();
    Routine RenewLocks();
    std::deque<ClanChange> changes_;  // that wait
    struct KeptLock {
        std::int64_t until;
        std::string clan;
        bool Holds() const;  // also by now, and in the player's alliance
    };
    std::map<std::string, KeptLock> kept_;
    RoutineId changing_, renewing_;
};
