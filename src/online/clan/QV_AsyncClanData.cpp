#include "online/clan/QV_AsyncClanData.h"

#include <algorithm>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/backend/OBAppState.h"
#include "online/backend/OBClan.h"
#include "online/backend/OBException.h"
#include "online/backend/OBUser.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanLocks.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_Route.h"

// Which keys a request was about travels with it: an answer does not name those that are gone.
using Keys = std::vector<std::string>;
static std::string Marked(const Keys& keys, const std::string& tag) {
    return QV_Route{QV_Route::Clan, engine::PrintJson(keys), tag}.Text();
}
static Keys KeysOf(const QV_Route& route) { return engine::FromJson<Keys>(route.detail).Or({}); }

void QV_AsyncClanData::GetClanSavedData(const Keys& keys, Tag tag) {
    if (MayAsk() && Own() && InitialCheck(tag))
        Own()->Get_OBClan()->FetchState(PlayerUser(), keys.empty() ? std::nullopt : std::optional(keys),
                                        Marked(keys, tag));
}

void QV_AsyncClanData::UpdateClanSavedData(const TextMap& data, Tag tag, const OrderedMap<std::string, double>& cost) {
    if (!MayAsk() || !Own() || data.empty() || !InitialCheck(tag)) return;
    TextMap sent;
    Keys keys;
    for (auto& [key, value] : data) {
        sent[value.empty() ? "-" + key : key] = value;
        keys.push_back(key);
    }
    ++writing_;
    Own()->Get_OBClan()->UpdateState(PlayerUser(), sent, cost, Marked(keys, tag));
}

void QV_AsyncClanData::AcquireLock(Text key, std::int64_t seconds, Tag tag) {
    if (MayAsk() && Own() && !key.empty() && InitialCheck(tag))
        Own()->Get_OBClan()->LockStateKey(PlayerUser(), key, seconds < 30 ? 60 : seconds, tag);
}
void QV_AsyncClanData::ReleaseLock(Text key, bool forced, Tag tag) {
    if (!MayAsk() || !Own() || key.empty() || (!forced && !Own()->IsLockedByYou(key)) || !InitialCheck(tag)) return;
    Own()->locks->RemoveLock(key);  // the service may have ended it already
    Own()->Get_OBClan()->UnlockStateKey(PlayerUser(), key, tag);
}
void QV_AsyncClanData::BrokenOff(const OBException& error, const QV_Route& route) {
    bool isWrite = error.changes && error.path.starts_with("storage/groups/clan/") && error.path.ends_with("/latest");
    if (isWrite && writing_ > 0) --writing_;
    BreakChange(route.tag);
}

// ---- Answers ----

// What came is newer than the copy; a key that was asked for and did not come is gone.
static void Merge(QV_Clan& clan, const OBAppState& state, const Keys& keys) {
    for (const std::string& key : keys)
        if (std::ranges::none_of(state.entries, [&](auto& entry) { return entry.key == key; }))
            clan.savedData.erase(key);
    for (const OBAppStateEntry& entry : state.entries)
        if (entry.value.empty()) clan.savedData.erase(entry.key);
        else clan.savedData[entry.key] = entry.value;
}

void QV_AsyncClanData::Created() {
    using Events::Clan;
    Clan::OnGroupStateRetrieved.Add(this, [this](Ptr<OBClan> clan, const OBAppState& state, Tag marked) {
        QV_Route route = QV_Route::Read(marked);
        OnSuccess(route.tag);
        if (!IsOwn(*clan)) return BreakChange(route.tag);
        if (state.whole && !writing_) Own()->savedData.clear();  // a write under way is newer
        Merge(*Own(), state, KeysOf(route));
        OnGetClanSavedDataSuccessEvent(Own(), Own()->savedData, route.tag);
        if (IsChange(route.tag)) MakeChange();
    });
    Clan::OnGroupStateUpdated.Add(this, [this](Ptr<OBClan> clan, const OBAppState& state, Tag marked) {
        QV_Route route = QV_Route::Read(marked);
        Keys keys = KeysOf(route);
        if (writing_ > 0) --writing_;
        OnSuccess(route.tag);
        if (!IsOwn(*clan)) return BreakChange(route.tag);
        Merge(*Own(), state, keys);
        OnUpdateClanSavedDataSuccessEvent(Own(), Own()->savedData, route.tag);
        TellOthers([&](QV_ChatHandler& chat) { chat.SendClanSaveDataRefresh(keys, route.tag); });
        if (IsChange(route.tag)) EndChange(ClanChange::Written);
    });
    auto failed = [this](FailureEvent& told, bool isWrite) {
        return [this, &told, isWrite](const OBException& error, Tag marked) {
            std::string tag = QV_Route::Read(marked).tag;
            if (isWrite && writing_ > 0) --writing_;
            OnFaliure(error, tag);
            told(error.err_code, error.err_str, tag);
        };
    };
    Clan::OnGroupStateRetrievalFailed.Add(
        this, [this, refused = failed(OnGetClanSavedDataFailureEvent, false)](const OBException& error, Tag marked) {
            constexpr int NothingSaved = -130001;
            if (error.err_code != NothingSaved || !Own()) return refused(error, marked);
            std::string tag = QV_Route::Read(marked).tag;
            OnSuccess(tag);
            OnGetClanSavedDataSuccessEvent(Own(), Own()->savedData, tag);
            if (IsChange(tag)) MakeChange();
        });
    Clan::OnGroupStateUpdateFailed.Add(this, failed(OnUpdateClanSavedDataFailureEvent, true));
    QV_AsyncChat::OnClanSaveDataRefresh.Add(this, [this](const Keys& keys, Tag tag) { GetClanSavedData(keys, tag); });
    ListenToLocks();
    ListenForChanges();
}

void QV_AsyncClanData::ListenToLocks() {
    using Events::Clan;
    Clan::OnGroupStateKeyLockSuccess.Add(
        this, [this](Ptr<OBClan> clan, Ptr<OBUser> user, Text key, const OBClanLock& told, Tag tag) {
            OnSuccess(tag);
            if (!IsOwn(*clan)) return BreakChange(tag);
            Ptr<QV_User> holder = Own()->GetMember(user->id);
            if (!holder) holder = QV_User::Create(user->id, QV_Login_Type::UserName);
            OnAcquireClanLockSuccessEvent(Own()->locks->AddLock(holder, key, told, tag), key, tag);
        });
    Clan::OnGroupStateKeyLockFailed.Add(this, [](const OBException& error, Tag tag) {
        OnFaliure(error, tag);
        Ptr<QV_ClanLock> lock;
        const Json details = error.extra_data ? *error.extra_data : Json();
        if (Own() && details["cur_owner"].IsObject()) {
            Ptr<OBUser> user = OBUser::ReadFlat(details["cur_owner"]);
            Ptr<QV_User> holder = Own()->GetMember(user->UserName());
            lock = Own()->locks->AddLock(holder ? holder : QV_User::Create(user), details["key"].Text(),
                                         OBClanLock::Read(details["lock_time"]), tag);
        }
        OnAcquireClanLockFailureEvent(lock, error.err_code, error.err_str, tag);
    });
    Clan::OnGroupStateKeyUnlockSuccess.Add(this, [this](Ptr<OBClan> clan, Ptr<OBUser>, Text key, Tag tag) {
        OnSuccess(tag);
        if (!IsOwn(*clan)) return BreakChange(tag);
        Own()->locks->RemoveLock(key);
        OnReleaseClanLockSuccessEvent(key, tag);
    });
    Forward(Clan::OnGroupStateKeyUnlockFailed, OnReleaseClanLockFailureEvent);
}
