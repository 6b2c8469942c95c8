#include "online/clan/QV_ClanLocks.h"

#include <algorithm>

#include "core/GameClock.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_User.h"

QV_ClanLock::QV_ClanLock(Ptr<QV_User> holder, const std::string& key, const OBClanLock& told, bool isNew)
    : key(key), IsNew(isNew) {
    Renew(holder, told);
}

// A missing start or end is calculated from the other one and the length.
void QV_ClanLock::Renew(Ptr<QV_User> holder, const OBClanLock& told) {
    if (user && !QV_SignedIn::IsMatched(userName(), holder->userName)) IsNew = false;
    user = holder;
    startTimeStamp = told.start_time >= 1 ? told.start_time : told.end_time - told.timeout;
    expiryTimeStamp = told.end_time >= 1 ? told.end_time : told.start_time + told.timeout;
}

std::string QV_ClanLock::userName() const { return user ? user->userName : ""; }
bool QV_ClanLock::IsExpired() const { return expiryTimeStamp >= 1 && GameClock::Seconds() > expiryTimeStamp; }

void QV_ClanLocks::AddLock(Ptr<QV_User> holder, const std::string& key, const OBClanLock& told, bool isNew) {
    if (Ptr<QV_ClanLock> known = GetLock(key); known && known->IsValid()) return known->Renew(holder, told);
    RemoveLock(key);
    locks_.push_back(Make<QV_ClanLock>(holder, key, told, isNew));
}
void QV_ClanLocks::RemoveLock(const std::string& key) {
    std::erase_if(locks_, [&](auto& lock) { return lock->key == key; });
}
Ptr<QV_ClanLock> QV_ClanLocks::GetLock(const std::string& key) const {
    for (auto& lock : locks_)
        if (lock->key == key && !key.empty()) return lock;
    return nullptr;
}
bool QV_ClanLocks::IsLocked(const std::string& key) const {
    auto lock = GetLock(key);
    return lock && !lock->IsExpired();
}
bool QV_ClanLocks::IsLockedByYou(const std::string& key) const {
    return IsLocked(key) && QV_SignedIn::IsMatched(GetLock(key)->userName(), QV_SignedIn::userName);
}
