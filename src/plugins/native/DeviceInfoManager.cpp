/*
 * Gives services the player's made-up id, the build version and the language.
 */
#include "plugins/native/DeviceInfoManager.h"

#include "core/GameVersion.h"
#include "engine/base/Guid.h"
#include "engine/resources/Settings.h"

std::string DeviceInfoManager::language;

std::string DeviceInfoManager::GetDeviceUniqueIdentifier() {
    // Settings are read once per run; a later change to the stored id shows only after a restart.
    static const std::string id = [] {
        if (!Settings::Has("device_id")) Settings::SetText("device_id", engine::NewGuid());
        return Settings::GetText("device_id");
    }();
    return id;
}
std::string DeviceInfoManager::GetBuildVersion() { return GameVersion; }
