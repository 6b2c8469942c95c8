#include "platform/native/DeviceInfoManager.h"

#include <sys/utsname.h>
#include <cstdlib>

#include <fstream>
#include <map>
#include <thread>

#include "core/GameVersion.h"
#include "engine/base/Files.h"
#include "engine/base/Guid.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/resources/Seats.h"
#include "engine/resources/Settings.h"

std::string DeviceInfoManager::language;
std::string DeviceInfoManager::GetSystemLanguage() {
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        const std::string code = value ? std::string(value).substr(0, std::string(value).find('.')) : "";
        if (!code.empty()) return code == "C" || code == "POSIX" || code.starts_with("en") ? "English" : code;
    }
    return "English";
}

std::string DeviceInfoManager::GetDeviceUniqueIdentifier() {
    constexpr const char* Key = "device_id";
    static std::map<std::string, std::string> ids;  // the device's id for each player, by the player's folder
    std::string& id = ids[Seats::Folder()];
    if (!id.empty()) return id;
    // Older versions gave a visitor the id of the machine's owner, so visitors with that id get a new one.
    const bool isOwners = Seats::IsVisitor() && Settings::GetText(Key) == Settings::Of(Files::DataFolder())[Key].Text();
    if (!Settings::Has(Key) || isOwners) Settings::SetText(Key, engine::NewGuid());
    return id = Settings::GetText(Key);
}
std::string DeviceInfoManager::GetBuildVersion() { return GameVersion; }

// Finds the line of a system file that begins with `name` and returns its value without quotes. Empty if there is none.
static std::string Told(const char* file, std::string_view name) {
    std::ifstream lines(file);
    for (std::string line; std::getline(lines, line);)
        if (line.starts_with(name)) return engine::Replace(line.substr(line.find_first_of("=:") + 1), "\"", "");
    return "";
}

std::string DeviceInfoManager::GetDeviceOSVersion() {
    utsname system{};
    uname(&system);
    return fmt::format("{}, {} {}", Told("/etc/os-release", "PRETTY_NAME="), system.sysname, system.release);
}
std::string DeviceInfoManager::GetDeviceModel() {
    return fmt::format("{} x {}", std::thread::hardware_concurrency(),
                       engine::Trim(Told("/proc/cpuinfo", "model name")));
}
