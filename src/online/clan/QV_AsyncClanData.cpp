#include "online/clan/QV_AsyncClanData.h"

#include <algorithm>

#include "core/GameClock.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanWalletCalls.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanLocks.h"
#include "online/service/Ask.h"
#include "online/service/QV_SignedIn.h"

// A lock that is kept lasts half a minute, and is asked for again while the program runs. A short loss of the
// connection doesn't end it, and nobody waits long for one that has died.
static constexpr std::int64_t Kept = 30, Renewal = 10;

Routine QV_AsyncClanData::RenewLocks() {
    while (!kept_.empty()) {
        co_await RealSeconds(double(Renewal));
        std::erase_if(kept_, [](auto& lock) { return !lock.second.Holds(); });
        for (auto& [key, lock] : kept_) {
            const std::int64_t left =
                lock.until - GameClock::Seconds();  // the last time it ends with its holder's time
            if (left >= Kept) AskService(AcquireClanLock::Own(key, left < Kept + 2 * Renewal ? left : Kept));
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

// By the turn of a change the player may be in another alliance.
static bool IsAtHome(const ClanChange& change) { return change.clan == QV_SignedIn::ClanId(); }

Routine QV_AsyncClanData::MakeChanges() {
    while (!changes_.empty()) {
        const ClanChange change = std::move(changes_.front());
        changes_.pop_front();

        ClanChange::Outcome outcome = ClanChange::Taken;
        bool hasLock = false;
        // What another member writes is written within a second or two; only a lock that is kept is a refusal.
        for (int tries = change.keeps || change.yields ? 1 : 10;
             outcome == ClanChange::Taken && tries > 0 && IsAtHome(change); --tries) {
            Asking lock(AcquireClanLock::Own(change.lock, change.keeps ? Kept : change.seconds));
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
                } else if (!change.cost.empty()) {  // another leader may have spent it: who hears that knows the rest
                    if (written->IsLost()) outcome = ClanChange::Lost;
                    Asking left(GetClanWallet{QV_SignedIn::ClanId()});
                    co_await left;
                }
            }
        }
        if (outcome == ClanChange::Taken && change.keeps) {  // who was faster has said there until when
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

// The one under way hears of it from its call.
void QV_AsyncClanData::SignedOut() {
    kept_.clear();
    for (const ClanChange& change : std::exchange(changes_, {})) change.done(ClanChange::Failed);
}
