#include "config/inbox/PluginsCloudPref.h"

#include <optional>

#include "core/GameClock.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Loop.h"
#include "platform/manager/QVZuvioManager.h"
#include "platform/prefs/QVPlayerPref.h"
#include "platform/util/ObjectStream.h"

namespace {

constexpr const char* localTimeKey = "qv_cloupd_pref_sync_time_local";
std::optional<PluginsCloudPref::Entries> entries;
std::function<void(const PluginsCloudPref::Entries&)> cloud;

std::string FilePath() { return QVZuvioManager::GetQVPluginsDataFolderPath() + "/QVCloudPref.bin"; }

template <class Test>
bool EraseKeys(Test test) {
    std::size_t before = entries->size();
    for (auto at = entries->begin(); at != entries->end();) at = test(at->first) ? entries->erase(at) : std::next(at);
    return before != entries->size();
}

}  // namespace

void PluginsCloudPref::Initialize() {
    static const bool resets = (engine::OnReset([] { entries.reset(), cloud = nullptr; }), true);
    (void)resets;
    entries.emplace();
    Result<std::string> bytes = engine::FileWriter::Read(FilePath());
    if (!Files::Exists(FilePath())) return;
    Result<ObjectStream::Dictionary> read = bytes ? ObjectStream::Read(*bytes) : Failure{bytes.Error()};
    if (!read) Log::Warn("PluginsCloudPref", "{}: {}", FilePath(), read.Error());
    if (!read) (void)engine::FileWriter::SetAside(FilePath());
    for (const auto& [key, value] : read.Or({}))
        if (auto* text = std::get_if<std::string>(&value)) (*entries)[key] = *text;
}
void PluginsCloudPref::SetCloud(std::function<void(const Entries&)> store) { cloud = std::move(store); }

const PluginsCloudPref::Entries& PluginsCloudPref::GetEntries() {
    if (!entries) Initialize();
    return *entries;
}

void PluginsCloudPref::Save() {
    GetEntries();
    if (cloud) {
        std::string now = std::to_string(GameClock::Seconds());
        (*entries)[KEY_SYNC_TIME] = now;
        cloud(*entries);
        QVPlayerPref::SetString(localTimeKey, now);
    }
    engine::FileWriter::Write(FilePath(), [saved = *entries] {
        ObjectStream::Dictionary dictionary;
        for (const auto& [key, value] : saved) dictionary[key] = value;
        return ObjectStream::Write(dictionary);
    });
}

void PluginsCloudPref::MergerLocalAndCloudPrefData(const Entries& server) {
    if (server.empty()) return;
    const Entries local = GetEntries();
    std::int64_t localTime = ParseLong(QVPlayerPref::GetString(localTimeKey));
    const std::string* stamp = server.Find(KEY_SYNC_TIME);
    bool serverIsNewer = stamp && localTime < ParseLong(*stamp, -1);
    Log::Debug("CloudPref", "{} marks here, {} there; {} are newer", local.size(), server.size(),
               serverIsNewer ? "those" : "these");
    entries = serverIsNewer ? local : server;
    for (const auto& [key, value] : serverIsNewer ? server : local) (*entries)[key] = value;
    DeleteExpiredInboxData();
}

std::string PluginsCloudPref::GetStringFromCloud(const std::string& key) {
    const std::string* value = GetEntries().Find(key);
    return value ? *value : std::string();
}
void PluginsCloudPref::SetStringInCloud(const std::string& key, const std::string& value) {
    // Setting the same value must not make this machine's marks newer. Otherwise they would replace those of the
    // player's other machine.
    if (GetEntries().contains(key) && GetStringFromCloud(key) == value) return;
    (*entries)[key] = value;
    Save();
}
void PluginsCloudPref::DeleteKeysThatBegin(const std::string& part) {
    GetEntries();
    if (EraseKeys([&](const std::string& key) { return key.starts_with(part); })) Save();
}
void PluginsCloudPref::DeleteAll() {
    engine::FileWriter::Flush();
    Files::Remove(FilePath());
}

// Whether a message has expired, as noted on this machine. The player's other machines note it themselves.
static bool IsRewardExpired(const std::string& rewardId) { return QVPlayerPref::GetBool(rewardId + "_isExpired"); }
void PluginsCloudPref::DeleteExpiredInboxData() {
    GetEntries();
    bool changed = EraseKeys([](const std::string& key) {
        return key.find("_is") != key.npos && IsRewardExpired(key.substr(0, key.find('_')));
    });
    if (changed) Save();
}
