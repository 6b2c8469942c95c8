#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Enum.h"

ENUM(Plateform, None, Android, IOS, Amazon, TVOS_IOS, TIZEN)

// What the game tells services about the machine and the build. A desktop answers as the phone that the game was made
// for, since services and save rules know no other. Values are asked once; "null" stands for one that nobody knows.
class DeviceInfoManager {
public:
    static std::string GetDeviceUniqueIdentifier();  // one of the player's, at most 60 signs
    static std::string GetVendorId() { return "null"; }
    static std::string GetDeviceOSVersion() { return "null"; }
    static std::string GetDeviceModel();
    static std::string GetDeviceManufacturer();
    static std::string GetDeviceMACId() { return "null"; }
    static std::string GetDeviceMACIdSHA1() { return "null"; }
    static std::string GetDeviceODIN1() { return "null"; }
    static std::string GetBuildVersion();
    static std::string GetAdvertiserId() { return "null"; }
    static std::string GetBundleIdentifier();
    static std::string GetApplicationName();
    static std::string GetDeviceCurrentCountry() { return "null"; }
    static int GetDeviceAPILevel();
    static std::int64_t GetMillsecondsSinceBoot();
    static Plateform GetPlatform() { return Plateform::Android; }

    static std::string language;  // the game's, as the services are told; empty: "English"
    static std::string GetLanguage() { return language.empty() ? "English" : language; }
    static constexpr bool isEditor = false;
};
