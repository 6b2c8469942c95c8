// The player's data on the service: texts by key, of which a whole copy is kept here.
#include <algorithm>

#include "engine/base/Dates.h"
#include "engine/base/Json.h"
#include "engine/net/Http.h"
#include "online/backend/BackendEvents.h"
#include "online/backend/OBAppState.h"
#include "online/backend/OBException.h"
#include "online/backend/OBUser.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "plugins/prefs/PluginsCloudPref.h"

using S = QV_AsyncMultiplayer;

// Saves and loads the player's keyed texts, with savedData_ as the local copy. One save runs at a
// time: UpdatePlayerSavedData merges and sends, a save asked for meanwhile waits in waitingSave_,
// and EndSave starts it once the answer is in. OnStateRetrieved takes fetched texts into the copy
// when they are newer, judged by savedRevision_ or else by savedOn_. The device list and the
// plugin's marks travel as two entries among the others.
constexpr const char *DeviceData = "qv_device_data", *PluginData = "QVPlugin", *Latest = "latest";
constexpr int NothingSaved = -130001, SavedByAnother = -130010;

void S::GetUserSavedData(Text user, std::vector<std::string> keys, Text version, Tag tag) {
    Ptr<OBUser> who = QV_ServerLayer::IsEnabled ? GetUser(QV_Login_Type::UserName, user) : nullptr;
    if (!who || !InitialCheck(tag)) return;
    // A request for some keys gets the device list added, so that it is refreshed along the way.
    // An empty list stays empty, since it asks for everything.
    if (!keys.empty() && !IsNewProfile && std::find(keys.begin(), keys.end(), DeviceData) == keys.end())
        keys.push_back(DeviceData);
    who->FetchAppState(version.empty() ? Latest : version, keys.empty() ? std::nullopt : std::optional(keys), tag);
}
void S::GetUserSavedData(const std::vector<std::string>& keys, Text version, Tag tag) {
    GetUserSavedData(userName, keys, version, tag);
}

void S::UpdatePlayerSavedData(TextMap data, bool overWriteAll, Tag tag) {
    if (!IsLoginCreated() || data.empty() || !QV_ServerLayer::IsEnabled) return;
    if (saveBusy_) {  // the newest one follows; what only an older one held stays in it
        // With {a:1, b:2} waiting and {a:5} new, {a:5, b:2} waits afterwards. A new save that
        // overwrites all takes nothing over.
        if (waitingSave_ && !overWriteAll)
            for (auto& [key, value] : waitingSave_->data)
                if (!data.contains(key)) data[key] = value;
        // Once a waiting save was to overwrite all, the one that replaces it does so too.
        bool all = overWriteAll || (waitingSave_ && waitingSave_->overWriteAll);
        waitingSave_ = std::make_unique<WaitingSave>(WaitingSave{std::move(data), all, tag});
        return;
    }
    if (IsInitialized() && !player->devicesData.empty()) data[DeviceData] = PrintJson(player->devicesData);
    // The marks go into savedData_, so this must stand before the merge that carries them into
    // data.
    if (const TextMap& marks = PluginsCloudPref::GetEntries(); !marks.empty()) QVPlugin_SetData(marks);
    if (!overWriteAll)
        for (auto& [key, value] : savedData_)
            if (!data.contains(key)) data[key] = value;
    savedData_ = data;  // also when this is not written: the next one carries it
    Ptr<OBUser> who = GetUser(loginType, userName);
    if (!who || !InitialCheck(tag)) return;
    saveBusy_ = true;
    // The revision says which state this save builds on, so a save made by another device in
    // between can be told.
    who->UpdateAppState(data, Latest, tag, savedRevision_);
}

void S::EndSave() {
    // Cleared first; otherwise the waiting save would be put back to wait.
    saveBusy_ = false;
    if (auto next = std::move(waitingSave_)) UpdatePlayerSavedData(next->data, next->overWriteAll, next->tag);
}

void S::WireSavedData() {
    using Events::Storage;
    // The callback goes through Instance, and so does nothing when there is none.
    PluginsCloudPref::SetCloud([](const TextMap& marks) {
        if (Instance) Instance->QVPlugin_SetData(marks);
    });
    Storage::OnStateRetrieved.Add(this, [this](Ptr<OBUser> user, Text version, const OBAppState& state,
                                                        Tag tag) { OnStateRetrieved(user, version, state, tag); });
    Storage::OnStateRetrievalFailed.Add(this, [this](const OBException& error, Tag tag) {
        // The path ends in the user's escaped name and the version. Just a miss on the player's
        // own latest data may reset the revision.
        bool own = error.path.ends_with("/" + Http::EscapePart(userName) + "/" + Latest);
        if (own && error.err_code == NothingSaved) savedRevision_ = 0;
        OnFaliure(error, tag);
        OnGetUserSavedDataFailureEvent(error.err_code, error.err_str, tag);
    });
    Storage::OnStateUpdated.Add(this, [this](Ptr<OBUser> user, Text, const OBAppState& state, Tag tag) {
        OnStateUpdated(user, state, tag);
    });
    Storage::OnStateUpdateFailed.Add(this, [this](const OBException& error, Tag tag) {
        OnFaliure(error, tag);
        OnUpdatePlayerSavedDataFailureEvent(error.err_code, error.err_str, tag);
        if (error.err_code == SavedByAnother) {  // whoever saves sees first what the other device did
            // Dropped before EndSave, which would otherwise send it on top of data not yet read.
            waitingSave_.reset();
            GetUserSavedData(userName, {}, "", tag);
        }
        EndSave();
    });
}

void S::OnStateRetrieved(Ptr<OBUser> user, Text version, const OBAppState& state, Tag tag) {
    OnSuccess(tag);
    TextMap entries;
    std::int64_t changed = 0;
    for (const OBAppStateEntry& entry : state.entries) {
        entries[entry.key] = entry.value;
        if (auto date = DateTime::Parse(entry.last_modified)) changed = std::max(changed, date->UnixSeconds());
    }
    if (IsLoginCreated() && IsMatched(*user, userName) && version == Latest && !entries.empty()) {
        // A revision of 0 or more decides by difference: 8 against a known 7 is newer. With a
        // negative one the latest change date has to lie after savedOn_.
        bool newer =
            savedData_.empty() || (state.revision >= 0 ? state.revision != savedRevision_ : changed > savedOn_);
        if (newer) {
            for (auto& [key, value] : entries) savedData_[key] = value;
            savedOn_ = changed;
            // A partial read leaves the revision alone; else changes under keys that were not read
            // would count as seen.
            if (state.whole) savedRevision_ = state.revision;
            if (player && entries.contains(DeviceData)) profile::ReadMap(entries[DeviceData], player->devicesData);
            // Follows the reading of the list, so that this device is entered in what the service
            // sent.
            updateDeviceData();
        }
        // For the player's own data the listener gets the whole copy, even if a few keys were
        // asked for.
        entries = savedData_;
        PluginsCloudPref::MergerLocalAndCloudPrefData(QVPlugin_GetData());
    }
    OnGetUserSavedDataSuccessEvent(QV_User::Create(user), entries, version, tag);
}

void S::OnStateUpdated(Ptr<OBUser> user, const OBAppState& state, Tag tag) {
    OnSuccess(tag);
    if (IsMatched(*user, userName)) {
        savedOn_ = TimeInSeconds();
        savedRevision_ = state.revision;
    }
    OnUpdatePlayerSavedDataSuccessEvent(QV_User::Create(user), savedData_, tag);
    // Comes last, so that the event reports the texts just saved before a waiting save changes
    // them.
    EndSave();
}

void S::QVPlugin_SetData(const TextMap& data) { savedData_[PluginData] = data.empty() ? "" : PrintJson(data); }
TextMap S::QVPlugin_GetData() {
    TextMap data;
    // Without a valid player, or with nothing stored, the result is empty.
    if (const std::string* text = savedData_.Find(PluginData); text && isPlayerValid()) profile::ReadMap(*text, data);
    return data;
}
