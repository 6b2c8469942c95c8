#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Fields.h"
#include "online/records/QV_Types.h"

class QV_User;

struct OBClanLock {  // times in seconds; -1: unknown
    std::int64_t current_time = -1, start_time = -1, end_time = -1, timeout = -1;
    double remaining_time = -1;
    FIELDS(current_time, start_time, end_time, timeout, remaining_time)
};

// A lock on data that the members of an alliance share, as the service last described it.
class QV_ClanLock {
public:
    QV_ClanLock(Ptr<QV_User> holder, const std::string& key, const OBClanLock& told, bool isNew);

    void Renew(Ptr<QV_User> holder, const OBClanLock& told);

    Ptr<QV_User> user;
    std::string key;
    bool IsNew = false;                                      // the lock was taken by the call that reported it
    std::int64_t startTimeStamp = -1, expiryTimeStamp = -1;  // seconds since 1970; an expiry below 1: never

    std::string userName() const;
    bool IsExpired() const;
    bool IsValid() const { return !userName().empty() && !key.empty() && !IsExpired(); }
};

class QV_ClanLocks {
public:
    // If the lock is known and hasn't ended, its record is updated, so that other code can keep a reference to it.
    void AddLock(Ptr<QV_User> holder, const std::string& key, const OBClanLock& told, bool isNew);
    void RemoveLock(const std::string& key);
    Ptr<QV_ClanLock> GetLock(const std::string& key) const;  // also an expired one; null if there is none
    bool IsLocked(const std::string& key) const;
    bool IsLockedByYou(const std::string& key) const;
    void Clear() { locks_.clear(); }

private:
    List<QV_ClanLock> locks_;
};
