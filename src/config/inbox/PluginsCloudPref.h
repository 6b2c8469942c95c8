#pragma once
#include <functional>
#include <string>

#include "engine/base/OrderedMap.h"

// Small texts that follow the player from machine to machine: which inbox rewards were seen, taken or deleted. They are
// kept in a file here, and in the player's data at the backend, where the online layer gives them a place.
class PluginsCloudPref {
public:
    using Entries = OrderedMap<std::string, std::string>;
    static constexpr const char* KEY_SYNC_TIME = "syncTime";

    static void Initialize();
    // Takes the whole dictionary to the player's data. It is not sent by that.
    static void SetCloud(std::function<void(const Entries&)> store);
    // The player's data have come; key by key the newer side wins. Each time: he may have played on another machine
    // while the game went on here.
    static void MergerLocalAndCloudPrefData(const Entries& server);

    static std::string GetStringFromCloud(const std::string& key);
    static void SetStringInCloud(const std::string& key, const std::string& value);
    static void DeleteKeysThatBegin(const std::string& part);  // "17_" also stands in those of message 117
    static void DeleteAll();  // the file; what is in memory stays, and the next Save writes it again
    static void Save();
    static void DeleteExpiredInboxData();
    static const Entries& GetEntries();
};
