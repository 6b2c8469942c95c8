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

    static void SetBaseFolder(const std::string& folder);
    static void Destroy();  // closes this run's file

private:
    static void Write(const std::string& message);
};
