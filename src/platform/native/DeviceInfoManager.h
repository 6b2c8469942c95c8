#pragma once
#include <string>

class DeviceInfoManager {
public:
    // A random id, which reveals nothing about the machine.
    static std::string GetDeviceUniqueIdentifier();
    static std::string GetBuildVersion();
    static std::string GetDeviceOSVersion();  // such as "Debian GNU/Linux 12 (bookworm), Linux 6.1.0-18-amd64"
    static std::string GetDeviceModel();      // the number of hardware threads, and the processor

    static std::string language;  // language of the game, as sent to the services; empty means "English"
    static std::string GetLanguage() { return language.empty() ? "English" : language; }
    static std::string GetSystemLanguage();  // the machine's language: "de_DE"; "English" if it is English or unknown
};
