#pragma once
#include <exception>
#include <string>
#include <string_view>

#include "engine/base/Text.h"

// The framework's own log. Important lines always go out; the others only while its switch is on, and then also into a
// file of this run. Safe from every thread.
class QVPluginsLogs {
public:
    static bool DebugLogEnabled();
    static void SetDebugLogEnabled(bool enabled);

    static void LogImportant(std::string_view message);
    template <class... Args>
    static void Log(std::string_view pattern, const Args&... values) {
        if (DebugLogEnabled()) Write(sizeof...(values) == 0 ? std::string(pattern) : FormatText(pattern, values...));
    }
    static void LogException(const std::exception& error, std::string_view prefix = {});

    // Keeps a service's raw reply for a look at it, in place of the older ones of that name. Only while logging is on.
    static bool SaveServerResponse(const std::string& fileName, std::string_view data);
    static std::string GetTimeStampWithDate();  // day, hour, minute and second of the local time: "7_9_5_30"

    static void SetBaseFolder(const std::string& folder);
    static void Destroy();  // closes this run's file

private:
    static void Write(const std::string& message);
};
