#include "online/clan/QV_AsyncClanData.h"

#include <algorithm>

#include "core/GameClock.h"
#include "core/PauseLeft.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanWalletCalls.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanLocks.h"
#include "online/clan/QV_ClanPerformanceRewards.h"

// In seconds. A kept lock is renewed while the program runs. So it survives a short loss of the connection, and if the
// program ends, others don't wait long for it.
static constexpr std::int64_t KeptFor = 30, RenewedAfter = 10;

void QV_AsyncClanData::Created() {
    QV_Clan::OnSavedDataEvent.Add(this, [](const QV_Clan& clan) { clan.rewards->Follow(clan.savedData); });
}

void QV_AsyncClanData::Update() {
    constexpr std::int64_t Pause = 5;
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    if (!clan || isDeleting_ || PauseLeft(deletesAfter_, Pause) > 0) return;
    const TextMap expired = clan->rewards->Expired();
    if (expired.empty()) return;
    isDeleting_ = true;
    Change({.lock = QV_ClanPerformanceRewards::DeletionLock,
            .keys = {QV_ClanPerformanceRewards::KeyPrefix},
            .change = [expired](const QV_Clan&, TextMap& data) { data = expired; },
            .done = {this, [this](ClanChange::Outcome) {
                         isDeleting_ = false;
                         deletesAfter_ = GameClock::Seconds() + Pause;
                     }}});
}

Routine QV_AsyncClanData::RenewLocks() {
    while (!kept_.empty()) {
        co_await RealSeconds(double(RenewedAfter));
        std::erase_if(kept_, [](auto& lock) { return !lock.second.Holds(); });
        for (auto& [key, lock] : kept_) {
            // The last renewal lets the lock end exactly when the holder's time is over.
            const std::int64_t left = lock.until - GameClock::Seconds();
            if (left >= KeptFor)
                AskService(AcquireClanLock::Own(key, left < KeptFor + 2 * RenewedAfter ? left : KeptFor));
        }
    }
}

bool QV_AsyncClanData::KeptLock::Holds() const { return until > GameClock::Seconds() && clan == QV_SignedIn::ClanId(); }

std::int64_t QV_AsyncClanData::KeptUntil(Text key) const {
    auto lock = kept_.find(key);
    return lock == kept_.end() || !lock->second.Holds() ? 0 : lock->second.until;
}

void QV_AsyncClanData::ReleaseLock(Text key, Callback<bool> done) {
    if (Instance) Instance->kept_.erase(key);
    if (Ptr<QV_Clan> clan = QV_SignedIn::Clan()) clan->locks->RemoveLock(key);
    AskService(ReleaseClanLock::Own(key), std::move(done));
}

void QV_AsyncClanData::Change(ClanChange change) {
    change.clan = QV_SignedIn::ClanId();
    changes_.push_back(std::move(change));
    if (!changing_.IsRunning()) changing_ = StartRoutine(MakeChanges());
}

// False if the player has left the alliance while the change was waiting.
static bool IsAtHome(const ClanChange& change) { return change.clan == QV_SignedIn::ClanId(); }

Routine QV_AsyncClanData::MakeChanges() {
    while (!changes_.empty()) {
        const ClanChange change = std::move(changes_.front());
        changes_.pop_front();

        ClanChange::Outcome outcome = ClanChange::Taken;
        bool hasLock = false;
        // Another member may soon finish a change, so it's worth trying again.
        for (int tries = change.keeps || change.yields ? 1 : 10;
             outcome == ClanChange::Taken && tries > 0 && IsAtHome(change); --tries) {
            Asking lock(AcquireClanLock::Own(change.lock, change.keeps ? KeptFor : change.seconds));
            co_await lock;
            hasLock = bool(*lock);
            outcome = AcquireClanLock::IsTaken(lock->Error()) ? ClanChange::Taken : ClanChange::Failed;
            if (outcome == ClanChange::Taken && tries > 1) co_await RealSeconds(1);
        }
        if (!IsAtHome(change)) outcome = ClanChange::Failed, hasLock = false;
        if (hasLock) {
            Asking data(GetClanSavedData::Own(change.keys));
            co_await data;
            TextMap changed;
            if (Ptr<QV_Clan> clan = QV_SignedIn::Clan(); clan && *data && IsAtHome(change)) {
                change.change(*clan, changed);
                if (changed.empty()) outcome = ClanChange::Unneeded;
            }
            if (!changed.empty()) {
                Asking written(UpdateClanSavedData::Own(changed, change.cost));
                co_await written;
                if (*written) {
                    outcome = ClanChange::Written;
                } else if (!change.cost.empty()) {
                    // Another leader may have spent the money, so fetch the wallet before reporting the failure.
                    if (written->IsLost()) outcome = ClanChange::Lost;
                    Asking left(GetClanWallet{QV_SignedIn::ClanId()});
                    co_await left;
                }
            }
        }
        // Fetches the shared data, which say until when the other member keeps the lock.
        if (outcome == ClanChange::Taken && change.keeps) {
            Asking data(GetClanSavedData::Own(change.keys));
            co_await data;
        }
        bool isKept = change.keeps && hasLock && outcome != ClanChange::Failed;
        if (isKept) kept_[change.lock] = {change.asked + change.seconds, change.clan};
        if (isKept && !renewing_.IsRunning()) renewing_ = StartRoutine(RenewLocks());
        change.done(outcome);
        if (outcome == ClanChange::Taken || isKept || !IsAtHome(change)) continue;
        kept_.erase(change.lock);
        if (Ptr<QV_Clan> clan = QV_SignedIn::Clan()) clan->locks->RemoveLock(change.lock);
        Asking released(ReleaseClanLock::Own(change.lock));
        co_await released;
    }
}

void QV_AsyncClanData::SignedOut() {
    kept_.clear();
    for (const ClanChange& change : std::exchange(changes_, {})) change.done(ClanChange::Failed);
}
