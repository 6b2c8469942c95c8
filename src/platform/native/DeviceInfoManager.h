#pragma once
#include <string>

// What the game tells services about the player's machine and the build.
class DeviceInfoManager {
public:
    // Made up once for this player, so that it tells nothing about the machine. There is no other: neither an
    // advertiser's id nor the number of a network card.
    static std::string GetDeviceUniqueIdentifier();
    static std::string GetBuildVersion();
    // Shown to whoever helps this player, and sent nowhere.
    static std::string GetDeviceOSVersion();  // "Debian GNU/Linux 12 (bookworm), Linux 6.1.0-18-amd64"
    static std::string GetDeviceModel();      // its processor and how many cores that has

    static std::string language;  // the game's, as the services are told; empty: "English"
    static std::string GetLanguage() { return language.empty() ? "English" : language; }
    static std::string GetSystemLanguage();  // the machine's, as "de_DE"; "English" where it names none
};
