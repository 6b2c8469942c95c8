#pragma once
#include <functional>
#include <string>

#include "engine/base/OrderedMap.h"

// Small values that follow the player to other machines: which messages in the inbox were read, collected or deleted.
class PluginsCloudPref {
public:
    using Entries = OrderedMap<std::string, std::string>;
    static constexpr const char* KEY_SYNC_TIME = "syncTime";

    static void Initialize();
    // `Save` passes all values to `store`, which adds them to the next save that the game sends to the service.
    static void SetCloud(std::function<void(const Entries&)> store);
    // Merges the values that have arrived from the service with those of this machine. If both have a key, the side
    // that was saved last wins.
    static void MergerLocalAndCloudPrefData(const Entries& server);

    static std::string GetStringFromCloud(const std::string& key);
    static void SetStringInCloud(const std::string& key, const std::string& value);
    // `DeleteKeysThatBegin("17_")` doesn't delete keys such as "117_isCollected".
    static void DeleteKeysThatBegin(const std::string& part);
    // Deletes the file. The values stay in memory, and the next `Save` writes them again.
    static void DeleteAll();
    static void Save();
    static void DeleteExpiredInboxData();
    static const Entries& GetEntries();
};
