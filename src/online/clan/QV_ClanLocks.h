#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Event.h"
#include "online/backend/OBClan.h"
#include "online/records/QV_Types.h"

class QV_User;

// A lock on something that an alliance shares, as the service last told of it. It ends by itself.
class QV_ClanLock {
public:
    static constexpr std::int64_t TimeOffset = 10;  // seconds that the countdown goes on after the end

    QV_ClanLock(Ptr<QV_User> holder, const std::string& key, const OBClanLock& told, const std::string& tag);

    Ptr<QV_User> user;  // who holds it
    std::string key;    // empty for the lock on the whole alliance
    std::string tag;    // of the call that told of it
    bool IsNew = false;
    std::int64_t startTimeStamp = -1, expiryTimeStamp = -1;  // seconds since 1970; an expiry below 1: it has no end
    std::int64_t duration = 0, timeRemaining = -1;           // seconds

    std::string userName() const;
    bool IsExpired() const;
    bool IsValid() const { return !userName().empty() && !key.empty() && !IsExpired(); }
    std::int64_t TimeRemaining() const;  // -1: it has no end
    bool Update();                       // the countdown; true when it has just run out
    std::string ToString() const;

private:
    friend class QV_ClanLocks;
    void TakeTimes(const OBClanLock& told);
    std::int64_t toldOn_ = -1;
};

// The locks that are known of the player's alliance, one a key.
class QV_ClanLocks {
public:
    static Event<Ptr<QV_ClanLock>> OnExpired;

    Ptr<QV_ClanLock> AddLock(Ptr<QV_User> holder, const std::string& key, const OBClanLock& told,
                             const std::string& tag);
    void RemoveLock(const std::string& key);
    Ptr<QV_ClanLock> GetLock(const std::string& key) const;  // also one that has run out; or none
    bool IsLocked(const std::string& key) const;
    bool IsLockedByYou(const std::string& key) const;
    void Update();
    void Clear() { locks_.clear(); }

private:
    List<QV_ClanLock> locks_;
};
