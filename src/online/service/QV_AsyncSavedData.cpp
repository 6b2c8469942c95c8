#include "online/service/QV_AsyncSavedData.h"

#include <algorithm>

#include "config/inbox/PluginsCloudPref.h"
#include "core/GameClock.h"
#include "engine/base/Dates.h"
#include "engine/base/Json.h"
#include "online/backend/Ask.h"
#include "online/backend/OBException.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncMultiplayer.h"

using S = QV_AsyncMultiplayer;

constexpr const char *DeviceData = "qv_device_data", *PluginData = "QVPlugin";

TextMap GetSavedData::Reply::Texts() const {
    TextMap texts;
    for (const OBAppStateEntry& entry : states)
        if (!entry.key.empty()) texts[entry.key] = entry.value;
    return texts;
}

void QV_AsyncSavedData::GetUserSavedData() {
    ++asking_;
    AskService(GetSavedData{S::Me()}, {this, [this](auto& saved) {
                                           asking_ = std::max(0, asking_ - 1);
                                           if (saved) Follow(*saved);
                                           else if (saved.Error().err_code != OBException::SignedOut)
                                               OnGetUserSavedDataFailureEvent(saved.Error());
                                       }});
}
void QV_AsyncSavedData::Follow(const GetSavedData::Reply& saved) {
    const TextMap entries = saved.Texts();
    std::int64_t changed = 0;
    for (const OBAppStateEntry& entry : saved.states)
        if (auto date = DateTime::Parse(entry.last_modified)) changed = std::max(changed, date->UnixSeconds());
    if (savedData_.empty() || (saved.revision ? saved.revision != savedRevision_ : changed > savedOn_)) {
        for (auto& [key, value] : entries) savedData_[key] = value;
        savedRevision_ = entries.empty() ? 0 : saved.revision, savedOn_ = changed;
        if (entries.contains(DeviceData)) profile::ReadMap(entries.at(DeviceData), Player()->devicesData);
        updateDeviceData();
    }
    PluginsCloudPref::MergerLocalAndCloudPrefData(QVPlugin_GetData());
    OnGetUserSavedDataSuccessEvent(entries.empty() ? entries : savedData_);
}

void QV_AsyncSavedData::UpdatePlayerSavedData(TextMap data) {
    if (!isPlayerValid() || data.empty() || !QV_ServerLayer::IsEnabled) return;
    auto addOlder = [&](const TextMap& older) {
        for (auto& [key, value] : older)
            if (!data.contains(key)) data[key] = value;
    };
    if (saveBusy_) {
        if (waitingSave_) addOlder(*waitingSave_);
        waitingSave_ = std::move(data);
        return;
    }
    if (!Player()->devicesData.empty()) data[DeviceData] = PrintJson(Player()->devicesData);
    if (const TextMap& marks = PluginsCloudPref::GetEntries(); !marks.empty()) QVPlugin_SetData(marks);
    addOlder(savedData_);
    savedData_ = data;  // kept even if this save fails, so that the next one includes it
    saveBusy_ = true;
    AskService(UpdateSavedData{S::Me(), data, savedRevision_}, {this, [this](auto& saved) {
                                                                    if (saved) savedRevision_ = saved->revision;
                                                                    OnSaved(saved ? nullptr : &saved.Error());
                                                                }});
}
void QV_AsyncSavedData::Carry(const TextMap& data) {
    for (auto& [key, value] : data) savedData_[key] = value;
}
void QV_AsyncSavedData::OnSaved(const OBException* refusal) {
    if (refusal && refusal->err_code == OBException::SignedOut) return;
    saveBusy_ = false, savedOn_ = GameClock::Seconds();
    (refusal ? OnUpdatePlayerSavedDataFailureEvent : OnUpdatePlayerSavedDataSuccessEvent)();
    std::optional<TextMap> next = std::exchange(waitingSave_, {});
    if (refusal && refusal->err_code == UpdateSavedData::SavedByAnother) {
        if (next) Carry(*next);
        GetUserSavedData();  // the game must see what the other device has saved before it saves again
    } else if (next) UpdatePlayerSavedData(*next);
}

void QV_AsyncSavedData::Created() {
    PluginsCloudPref::SetCloud([](const TextMap& marks) {
        if (Instance) Instance->QVPlugin_SetData(marks);
    });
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
    savedRevision_ = savedOn_ = 0, saveBusy_ = false, asking_ = 0;
}
