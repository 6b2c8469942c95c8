#pragma once
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

// The result of a gift code, which is saved.
class ReedemRewardData {
public:
    MEMBER_ENUM(Error, None, E000, E001, E002, E003)
    static std::string Description(Error error);

    explicit ReedemRewardData(std::string id);
    std::string id, developerData, errorDesc;  // `developerData` describes the reward
    Error errorCode = Error::None;
    bool isError = true, isCollected = false, didSendAckToServer = false;

    void SetErrorCode(Error error);
    bool WasClaimedBefore() const;
    void Save() const;
};

// Asks the service about a gift code and gives its reward once. If the callback can't read the reward, it sets
// `isCollected` back to false, so that the code can be used again.
class ReedemReward {
public:
    using ReedemRewardDelegate = engine::Callback<ReedemRewardData&>;
    static void Reedem(const std::string& id, ReedemRewardDelegate callback);

private:
    static void Refuse(ReedemRewardData known, const ReedemRewardDelegate& callback);
    static void ParseServerResponse(const std::string& told, ReedemRewardData& result);
    static void SendAckToServer(ReedemRewardData result);
};
