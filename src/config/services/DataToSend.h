#pragma once
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Fields.h"

struct DevData {
    MEMBER_ENUM(UserManagement, None, Ombrix, GameSpark, Beamable, Playfab, Fathom, Inhouse, Custom)

    OrderedMap<std::string, std::string> UserManagementData;  // user ids, by type of account service
    std::string Facebook, FacebookToken, Apple, AppleToken, GameCenter, GameCenterToken, GPGS, GPGSToken;
    FIELDS(UserManagementData, Facebook, FacebookToken, Apple, AppleToken, GameCenter, GameCenterToken, GPGS, GPGSToken)

    void AddUserManagementData(UserManagement kind, const std::string& uniqueId) {
        if (kind != UserManagement::None && !uniqueId.empty()) UserManagementData[std::string(NameOf(kind))] = uniqueId;
    }
};

// What the page for deleting an account is told, encrypted.
struct DataToSend {
    MEMBER_ENUM(Environment, Dev, Staging, Prod)

    explicit DataToSend(Environment environment);
    DevData devData;
    std::string gameName, buildVersion, gameId, deviceId, env;
    FIELDS(devData, gameName, buildVersion, gameId, deviceId, env)

    bool IsValid() const { return !gameId.empty() && !deviceId.empty(); }
    std::string ToJson() const;
};
