#pragma once
#include <cstdint>
#include <deque>

#include "online/clan/ClanChange.h"
#include "online/clan/ClanTopic.h"

class QV_Clan;
class QV_ClanLock;

// The data that all members of the player's alliance share, by key: QV_Clan::savedData is the copy on this device.
class QV_AsyncClanData : public ClanTopic {
public:
    static inline Ref<QV_AsyncClanData> Instance;

    void GetClanSavedData(const std::vector<std::string>& keys, Tag tag);  // none: all
    // An empty value deletes its key. What the alliance pays for it is taken in the same step.
    void UpdateClanSavedData(const TextMap& data, Tag tag, const OrderedMap<std::string, double>& cost = {});
    // Both end with the whole copy; so listen for the keys that you need, whoever asked.
    static inline SuccessEvent<Ptr<QV_Clan>, const TextMap&> OnGetClanSavedDataSuccessEvent,
        OnUpdateClanSavedDataSuccessEvent;
    static inline FailureEvent OnGetClanSavedDataFailureEvent, OnUpdateClanSavedDataFailureEvent;

    // What others write too is changed under a lock. Changes of this device wait for each other.
    void Change(ClanChange change);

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
    void SignedOut() override;
    void BrokenOff(const OBException& error, const QV_Route& route) override;

    void ListenForChanges();
    void BeginChange();  // the first one that waits
    void MakeChange();   // its lock is held, its data are new
    void EndChange(ClanChange::Outcome outcome);
    void BreakChange(Tag tag);
    void NextChange();
    bool IsChange(Tag tag) const { return !changes_.empty() && tag == changeTag_; }

    int writing_ = 0;  // writes under way
    std::deque<ClanChange> changes_;
    std::string changeTag_;      // of every call that the first one makes
    bool isGivingBack_ = false;  // its lock: nothing else is left to do for it
};
