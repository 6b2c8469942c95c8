#include "online/clan/QV_ClanLocks.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncMultiplayer.h"

Event<Ptr<QV_ClanLock>> QV_ClanLocks::OnExpired;

QV_ClanLock::QV_ClanLock(Ptr<QV_User> holder, const std::string& key, const OBClanLock& told, const std::string& tag)
    : user(holder), key(key), tag(tag), IsNew(told.new_lock), toldOn_(told.current_time) {
    TakeTimes(told);
}

std::string QV_ClanLock::userName() const { return user ? user->userName : ""; }

// Two of start, end and length make the third.
void QV_ClanLock::TakeTimes(const OBClanLock& told) {
    startTimeStamp = told.start_time >= 1 ? told.start_time : told.end_time - told.timeout;
    expiryTimeStamp = told.end_time >= 1 ? told.end_time : told.start_time + told.timeout;
    duration = told.timeout >= 1 ? told.timeout : expiryTimeStamp - startTimeStamp;
    timeRemaining = expiryTimeStamp > startTimeStamp ? expiryTimeStamp - startTimeStamp
                                                     : std::min(std::abs(told.remaining_time), told.timeout);
}

bool QV_ClanLock::IsExpired() const {
    return expiryTimeStamp >= 1 && QV_AsyncMultiplayer::TimeInSeconds() > expiryTimeStamp;
}
std::int64_t QV_ClanLock::TimeRemaining() const {
    if (expiryTimeStamp < 1) return -1;
    return std::max<std::int64_t>(expiryTimeStamp - QV_AsyncMultiplayer::TimeInSeconds(), 0);
}
bool QV_ClanLock::Update() {
    if (expiryTimeStamp < 1 || timeRemaining < 1) return false;
    timeRemaining = std::max<std::int64_t>(expiryTimeStamp + TimeOffset - QV_AsyncMultiplayer::TimeInSeconds(), 0);
    return timeRemaining == 0;
}
std::string QV_ClanLock::ToString() const {
    return fmt::format("u:{},ct:{},st:{},et:{},t:{}", userName(), toldOn_, startTimeStamp, expiryTimeStamp, tag);
}

Ptr<QV_ClanLock> QV_ClanLocks::AddLock(Ptr<QV_User> holder, const std::string& key, const OBClanLock& told,
                                       const std::string& tag) {
    RemoveLock(key);
    locks_.push_back(Make<QV_ClanLock>(holder, key, told, tag));
    return locks_.back();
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
    return IsLocked(key) && QV_AsyncMultiplayer::IsMatched(GetLock(key)->userName(), QV_AsyncMultiplayer::userName);
}
void QV_ClanLocks::Update() {
    for (auto& lock : List<QV_ClanLock>(locks_))
        if (lock->Update()) OnExpired(lock);
}
