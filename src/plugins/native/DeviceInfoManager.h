#pragma once
#include <string>

// What the game tells services about the player's machine and the build.
class DeviceInfoManager {
public:
    // Made up once for this player, so that it tells nothing about the machine.
    static std::string GetDeviceUniqueIdentifier();
    static std::string GetBuildVersion();

    static std::string language;  // the game's, as the services are told; empty: "English"
    static std::string GetLanguage() { return language.empty() ? "English" : language; }
};
