#include "online/service/QV_AsyncSavedData.h"

#include <algorithm>

#include "core/GameClock.h"
#include "engine/base/Dates.h"
#include "engine/base/Json.h"
#include "engine/net/Http.h"
#include "online/backend/OBAppState.h"
#include "online/backend/OBException.h"
#include "online/backend/OBUser.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_Route.h"
#include "plugins/prefs/PluginsCloudPref.h"

using S = QV_AsyncMultiplayer;

constexpr const char *DeviceData = "qv_device_data", *PluginData = "QVPlugin", *Latest = "latest";
constexpr int NothingSaved = -130001, SavedByAnother = -130010;

void QV_AsyncSavedData::GetUserSavedData(Text user, std::vector<std::string> keys, Text version, Tag tag) {
    Ptr<OBUser> who = QV_ServerLayer::IsEnabled ? UserNamed(user) : nullptr;
    if (!who || !InitialCheck(tag)) return;
    if (!keys.empty() && !S::IsNewProfile && std::find(keys.begin(), keys.end(), DeviceData) == keys.end())
        keys.push_back(DeviceData);
    who->FetchAppState(version.empty() ? Latest : version, keys.empty() ? std::nullopt : std::optional(keys), tag);
}

void QV_AsyncSavedData::UpdatePlayerSavedData(TextMap data, bool overWriteAll, Tag tag) {
    if (!S::IsLoginCreated() || data.empty() || !QV_ServerLayer::IsEnabled) return;
    if (saveBusy_) {  // the newest one follows; what only an older one held stays in it
        if (waitingSave_ && !overWriteAll)
            for (auto& [key, value] : waitingSave_->data)
                if (!data.contains(key)) data[key] = value;
        bool all = overWriteAll || (waitingSave_ && waitingSave_->overWriteAll);
        waitingSave_ = std::make_unique<WaitingSave>(WaitingSave{std::move(data), all, tag});
        return;
    }
    if (S::IsInitialized() && !Player()->devicesData.empty()) data[DeviceData] = PrintJson(Player()->devicesData);
    if (const TextMap& marks = PluginsCloudPref::GetEntries(); !marks.empty()) QVPlugin_SetData(marks);
    if (!overWriteAll)
        for (auto& [key, value] : savedData_)
            if (!data.contains(key)) data[key] = value;
    savedData_ = data;  // also when this is not written: the next one carries it
    Ptr<OBUser> who = Service().GetUser(S::loginType, S::userName);
    if (!who || !InitialCheck(tag)) return;
    saveBusy_ = true;
    who->UpdateAppState(data, Latest, tag, savedRevision_);
}

void QV_AsyncSavedData::EndSave() {
    saveBusy_ = false;
    if (auto next = std::move(waitingSave_)) UpdatePlayerSavedData(next->data, next->overWriteAll, next->tag);
}

void QV_AsyncSavedData::Created() {
    using Events::Storage;
    PluginsCloudPref::SetCloud([](const TextMap& marks) {
        if (Instance) Instance->QVPlugin_SetData(marks);
    });
    Storage::OnStateRetrieved.Add(this, [this](Ptr<OBUser> user, Text version, const OBAppState& state, Tag tag) {
        OnStateRetrieved(user, version, state, tag);
    });
    Storage::OnStateRetrievalFailed.Add(this, [this](const OBException& error, Tag tag) {
        bool own = error.path.ends_with("/" + Http::EscapePart(S::userName) + "/" + Latest);
        if (own && error.err_code == NothingSaved) savedRevision_ = 0;
        OnFaliure(error, tag);
        OnGetUserSavedDataFailureEvent(error.err_code, error.err_str, tag);
    });
    Storage::OnStateUpdated.Add(
        this, [this](Ptr<OBUser> user, Text, const OBAppState& state, Tag tag) { OnStateUpdated(user, state, tag); });
    Storage::OnStateUpdateFailed.Add(this, [this](const OBException& error, Tag tag) {
        OnFaliure(error, tag);
        OnUpdatePlayerSavedDataFailureEvent(error.err_code, error.err_str, tag);
        if (error.err_code == SavedByAnother) {  // whoever saves sees first what the other device did
            waitingSave_.reset();
            GetUserSavedData(S::userName, {}, "", tag);
        }
        EndSave();
    });
}

void QV_AsyncSavedData::OnStateRetrieved(Ptr<OBUser> user, Text version, const OBAppState& state, Tag tag) {
    OnSuccess(tag);
    TextMap entries;
    std::int64_t changed = 0;
    for (const OBAppStateEntry& entry : state.entries) {
        entries[entry.key] = entry.value;
        if (auto date = DateTime::Parse(entry.last_modified)) changed = std::max(changed, date->UnixSeconds());
    }
    if (S::IsLoginCreated() && S::IsMatched(*user, S::userName) && version == Latest && !entries.empty()) {
        bool newer =
            savedData_.empty() || (state.revision >= 0 ? state.revision != savedRevision_ : changed > savedOn_);
        if (newer) {
            for (auto& [key, value] : entries) savedData_[key] = value;
            savedOn_ = changed;
            if (state.whole) savedRevision_ = state.revision;
            if (Player() && entries.contains(DeviceData)) profile::ReadMap(entries[DeviceData], Player()->devicesData);
            updateDeviceData();
        }
        entries = savedData_;
        PluginsCloudPref::MergerLocalAndCloudPrefData(QVPlugin_GetData());
    }
    OnGetUserSavedDataSuccessEvent(QV_User::Create(user), entries, version, tag);
}

void QV_AsyncSavedData::OnStateUpdated(Ptr<OBUser> user, const OBAppState& state, Tag tag) {
    OnSuccess(tag);
    if (!S::IsMatched(*user, S::userName)) return;  // something left for another player
    savedOn_ = GameClock::Seconds();
    savedRevision_ = state.revision;
    OnUpdatePlayerSavedDataSuccessEvent(QV_User::Create(user), savedData_, tag);
    EndSave();
}

void QV_AsyncSavedData::QVPlugin_SetData(const TextMap& data) {
    savedData_[PluginData] = data.empty() ? "" : PrintJson(data);
}
TextMap QV_AsyncSavedData::QVPlugin_GetData() const {
    TextMap data;
    if (const std::string* text = savedData_.Find(PluginData); text && isPlayerValid()) profile::ReadMap(*text, data);
    return data;
}

void QV_AsyncSavedData::updateDeviceData() {
    if (!Player()) return;
    constexpr std::size_t Most = 10;
    TextMap& devices = Player()->devicesData;
    std::string& seen = devices[S::DeviceID()];
    seen = NumberText(std::max(ParseLong(seen), GameClock::Seconds()));
    devices.Sort([](auto& a, auto& b) { return ParseLong(a.second) > ParseLong(b.second); });
    while (devices.size() > Most) devices.erase(std::prev(devices.end()));
}

void QV_AsyncSavedData::SignedOut() {
    savedData_.clear(), waitingSave_.reset();
    savedOn_ = savedRevision_ = 0, saveBusy_ = false;
}
void QV_AsyncSavedData::BrokenOff(const OBException& error, const QV_Route& route) {
    if (!error.changes || !error.path.starts_with("storage/")) return;
    OnUpdatePlayerSavedDataFailureEvent(error.err_code, error.err_str, route.tag);
    EndSave();
}
