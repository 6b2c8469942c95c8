// Changes of what an alliance shares, one after the other: lock, read, write, unlock.
#include "engine/base/Text.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_Clan.h"
#include "online/service/QV_AsyncMultiplayer.h"

void QV_AsyncClanData::ListenForChanges() {
    OnAcquireClanLockSuccessEvent.Add(this, [this](Ptr<QV_ClanLock>, Text, Tag tag) {
        if (IsChange(tag)) GetClanSavedData(changes_.front().keys, changeTag_);
    });
    OnAcquireClanLockFailureEvent.Add(this, [this](Ptr<QV_ClanLock> holder, int, Text, Tag tag) {
        if (IsChange(tag)) EndChange(holder ? ClanChange::Taken : ClanChange::Failed);
    });
    OnReleaseClanLockSuccessEvent.Add(this, [this](Text, Tag tag) { BreakChange(tag); });
    for (FailureEvent* failure :
         {&OnGetClanSavedDataFailureEvent, &OnUpdateClanSavedDataFailureEvent, &OnReleaseClanLockFailureEvent})
        failure->Add(this, [this](int, Text, Tag tag) { BreakChange(tag); });
    QV_AsyncMultiplayer::OnNetworkFailureEvent.Add(this, [this](int, Text, Tag tag) { BreakChange(tag); });
}

void QV_AsyncClanData::Change(ClanChange change) {
    changes_.push_back(std::move(change));
    if (changes_.size() == 1) BeginChange();
}

void QV_AsyncClanData::BeginChange() {
    static int count = 0;
    changeTag_ = fmt::format("|<Change>|{}", ++count);
    const ClanChange& change = changes_.front();
    if (MayAsk() && Own() && !change.lock.empty()) AcquireLock(change.lock, change.seconds, changeTag_);
    else EndChange(ClanChange::Failed);
}

void QV_AsyncClanData::MakeChange() {
    TextMap data;
    changes_.front().change(*Own(), data);
    if (data.empty()) EndChange(ClanChange::Unneeded);
    else UpdateClanSavedData(data, changeTag_, changes_.front().cost);
}

void QV_AsyncClanData::EndChange(ClanChange::Outcome outcome) {
    const ClanChange change = changes_.front();
    isGivingBack_ = true;
    change.done(outcome);
    if (changes_.empty()) return;  // who was told has signed out
    bool isHeld = outcome != ClanChange::Taken && (!change.keeps || outcome == ClanChange::Failed);
    if (isHeld && MayAsk() && Own()) ReleaseLock(change.lock, true, changeTag_);
    else NextChange();
}

// A call of the change has come to nothing; or to its end, when it gave the lock back.
void QV_AsyncClanData::BreakChange(Tag tag) {
    if (!IsChange(tag)) return;
    if (isGivingBack_) NextChange();
    else EndChange(ClanChange::Failed);
}

void QV_AsyncClanData::NextChange() {
    isGivingBack_ = false;
    changes_.pop_front();
    if (!changes_.empty()) BeginChange();
}

void QV_AsyncClanData::SignedOut() {
    writing_ = 0;
    isGivingBack_ = false;
    for (const ClanChange& change : std::exchange(changes_, {})) change.done(ClanChange::Failed);
}
