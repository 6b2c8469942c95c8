#include "online/clan/ClanDataCalls.h"

#include <algorithm>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanWalletCalls.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanLocks.h"
#include "online/records/QV_User.h"
#include "online/service/OtherGames.h"

using S = QV_SignedIn;

static Ptr<QV_Clan> SavingClan(const std::string& id) { return id == S::ClanId() ? S::Clan() : nullptr; }

GetClanSavedData GetClanSavedData::Own(const std::vector<std::string>& keys) { return {S::ClanId(), S::Me(), keys}; }

// Keys that this game has written since the request keep their new value. Keys without a value are only deleted after
// the first reading: later, another member may be about to fill one.
void GetClanSavedData::Keep(const Reply& now) const {
    Ptr<QV_Clan> clan = SavingClan(clanId);
    if (!clan) return;
    const bool isFirst = clan->savedData.empty();
    auto isAsked = [this](const std::string& key) {
        const int* written = changes.Find(key);
        return (keys.empty() || std::ranges::count(keys, key)) && (!written || *written <= asked);
    };
    TextMap blank, kept;
    for (auto& [key, value] : clan->savedData)
        if (!isAsked(key)) kept[key] = value;
    for (const OBAppStateEntry& entry : now)
        if (isAsked(entry.key)) (entry.value.empty() ? blank : kept)[entry.key] = entry.value;
    clan->savedData = std::move(kept), clan->isDataKnown = true;
    QV_Clan::OnSavedDataEvent(*clan);
    if (isFirst && !blank.empty()) AskService(UpdateClanSavedData::Own(blank));
}

UpdateClanSavedData::UpdateClanSavedData(std::string clanId, UserId user, const TextMap& changes, Amounts cost)
    : clanId(std::move(clanId)), user(std::move(user)), cost(std::move(cost)) {
    TextMap entries;
    for (auto& [key, value] : changes) entries[value.empty() ? "-" + key : key] = value;
    data = entries;
}
UpdateClanSavedData UpdateClanSavedData::Own(const TextMap& data, const Amounts& cost) {
    return {S::ClanId(), S::Me(), data, cost};
}
void UpdateClanSavedData::Keep(const Reply& now) const {
    Ptr<QV_Clan> clan = SavingClan(clanId);
    if (!clan) return;
    if (now.updated_wallet) GetClanWallet{clanId}.Keep(*now.updated_wallet);
    std::vector<std::string> keys, gone = now.deleted_keys;
    // A deleted key is also removed if the answer doesn't mention it.
    for (auto& entry : engine::FromJson<std::vector<OBAppStateEntry>>(data.states).Or({}))
        if (entry.value.empty() && entry.key.starts_with('-')) gone.push_back(entry.key.substr(1));
    for (const OBAppStateEntry& entry : now.updated_states) {
        keys.push_back(entry.key);
        if (entry.value.empty()) gone.push_back(entry.key);
        else clan->savedData[entry.key] = entry.value;
    }
    for (const std::string& key : gone) {
        clan->savedData.erase(key);
        if (!std::ranges::count(keys, key)) keys.push_back(key);
    }
    ++GetClanSavedData::count;
    for (const std::string& key : keys) GetClanSavedData::changes[key] = GetClanSavedData::count;
    QV_Clan::OnSavedDataEvent(*clan);
    OtherGames::OnClanData(keys);
    if (now.updated_wallet) OtherGames::OnClanWallet();
}

AcquireClanLock AcquireClanLock::Own(const std::string& key, std::int64_t seconds) {
    return {S::ClanId(), S::Me(), key, seconds < 30 ? 60 : seconds};
}
void AcquireClanLock::Keep(const Reply& now) const {
    if (Ptr<QV_Clan> clan = SavingClan(clanId)) {
        Ptr<QV_User> holder = clan->GetMember(user.id);
        if (!holder) holder = QV_User::Create(user.id, QV_Login_Type::UserName);
        clan->locks->AddLock(holder, key, now.lock_time, now.new_lock);
    }
}
void ReleaseClanLock::KeepRefusal(const OBException&) const { Log::Debug("Online", "the lock {} stays", key); }
void AcquireClanLock::KeepRefusal(const OBException& error) const {
    Log::Debug("Online", "the lock {} is refused", key);
    Ptr<QV_Clan> clan = SavingClan(clanId);
    const Json details = error.extra_data ? *error.extra_data : Json();
    if (!clan || !details["cur_owner"].IsObject()) return;
    Ptr<QV_User> owner = engine::FromJson<Ptr<QV_User>>(details["cur_owner"]).Or(nullptr);
    if (!owner) return;
    Ptr<QV_User> holder = clan->GetMember(owner->userName);
    clan->locks->AddLock(holder ? holder : owner, details["key"].Text(key),
                         engine::FromJson<OBClanLock>(details["lock_time"]).Or({}), false);
}
ReleaseClanLock ReleaseClanLock::Own(const std::string& key) { return {S::ClanId(), S::Me(), key}; }
