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
    static std::string GetBuildVersion();
    static Plateform GetPlatform() { return Plateform::Android; }

    static std::string language;  // the game's, as the services are told; empty: "English"
    static std::string GetLanguage() { return language.empty() ? "English" : language; }
    static constexpr bool isEditor = false;
};
