#include "plugins/util/Util.h"

#include <ifaddrs.h>
#include <net/if.h>

#include <cmath>
#include <ctime>

#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "plugins/manager/ProjectManager.h"
#include "plugins/manager/QVPluginsLogs.h"
#include "plugins/prefs/QVPlayerPref.h"

namespace {
std::optional<bool> networkForTests;
std::optional<double> watchStart;
}  // namespace

// ---- the machine ----

bool Util::IsNetworkAvailable() {
    if (networkForTests) return *networkForTests;
    std::string service = ProjectManager::ServiceAddress();
    if (service.find("//127.") != service.npos || service.find("//localhost") != service.npos) return true;
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return true;
    bool found = false;
    for (ifaddrs* at = all; at; at = at->ifa_next)
        found = found || (at->ifa_addr && (at->ifa_flags & IFF_RUNNING) && !(at->ifa_flags & IFF_LOOPBACK) &&
                          (at->ifa_addr->sa_family == AF_INET || at->ifa_addr->sa_family == AF_INET6));
    freeifaddrs(all);
    return found;
}
void Util::SetNetworkAvailable(std::optional<bool> available) { networkForTests = available; }

std::string Util::SetPlatform() { return "Other-Linux"; }

// ---- time ----

DateTime Util::GetDateFromMillis(double milliseconds) {
    return DateTime::FromUnixMilliseconds(std::int64_t(std::round(std::min(std::max(milliseconds, -6e13), 2.5e14))));
}
DateTime Util::GetDateFromMillis(std::string_view milliseconds) { return GetDateFromMillis(ParseDouble(milliseconds)); }

std::int64_t Util::GetMillisFromServerTime(std::string_view dateHeader) {
    auto date = dateHeader.ends_with(" GMT") ? DateTime::Parse(dateHeader) : std::nullopt;
    return date ? date->UnixMilliseconds() : 0;
}

std::string Util::GetTimestamp() {
    std::int64_t now = DateTime::Now().UnixMilliseconds();
    std::time_t seconds = now / 1000;
    std::tm local{};
    localtime_r(&seconds, &local);
    char text[32];
    std::strftime(text, sizeof text, "%Y%m%d%H%M%S", &local);
    return text + FormatText("{0:D3}0", now % 1000);
}
std::string Util::GetTimeStampWithDate() { return QVPluginsLogs::GetTimeStampWithDate(); }

void Util::StartProcessWatchTimer() { watchStart = Time::Wall(); }
void Util::StopProcessWatchTimer(std::string_view message) {
    if (watchStart) QVPluginsLogs::Log("{0}, TimeTake (Milis): {1}", message, int((Time::Wall() - *watchStart) * 1000));
}

// ---- preferences ----

void Util::putFloatInPref(const std::string& key, float value) { QVPlayerPref::SetFloat(key, value); }
void Util::putIntInPref(const std::string& key, int value) { QVPlayerPref::SetInt(key, value); }
void Util::putStringInPref(const std::string& key, const std::string& value) { QVPlayerPref::SetString(key, value); }
void Util::DeleteAllPrefebData() { QVPlayerPref::DeleteAll(); }
