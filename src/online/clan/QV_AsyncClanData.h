#pragma once
#include <cstdint>

#include "online/clan/ClanTopic.h"

class QV_Clan;
class QV_ClanLock;

// The data that all members of the player's alliance share, by key: QV_Clan::savedData is the copy on this device. Who
// writes what others write too takes a lock first, does his work when it is granted, and gives it back.
class QV_AsyncClanData : public ClanTopic {
public:
    static inline Ref<QV_AsyncClanData> Instance;

    void GetClanSavedData(const std::vector<std::string>& keys, Tag tag);  // none: all
    void UpdateClanSavedData(const TextMap& data, Tag tag);                // an empty value deletes its key
    // Both end with the whole copy; so listen for the keys that you need, whoever asked.
    static inline SuccessEvent<Ptr<QV_Clan>, const TextMap&> OnGetClanSavedDataSuccessEvent,
        OnUpdateClanSavedDataSuccessEvent;
    static inline FailureEvent OnGetClanSavedDataFailureEvent, OnUpdateClanSavedDataFailureEvent;

    // A lock has a key of its own, that need not be one of the data, and ends by itself after `seconds` (at least 30).
    void AcquireLock(Text key, std::int64_t seconds, Tag tag);
    void ReleaseLock(Text key, bool forced, Tag tag);  // forced: also when this device knows of no lock
    static inline SuccessEvent<Ptr<QV_ClanLock>, Text /*key*/> OnAcquireClanLockSuccessEvent;
    static inline Event<Ptr<QV_ClanLock> /*of its holder, or none*/, int /*code*/, Text, Tag>
        OnAcquireClanLockFailureEvent;
    static inline SuccessEvent<Text /*key*/> OnReleaseClanLockSuccessEvent;
    static inline FailureEvent OnReleaseClanLockFailureEvent;

    void Created() override;

private:
    void ListenToLocks();
    void SignedOut() override { writing_ = 0; }
    void BrokenOff(const OBException& error, const QV_Route& route) override;
    int writing_ = 0;  // writes under way
};
