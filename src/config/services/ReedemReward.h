#pragma once
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

// What became of one code. It is remembered, so that a code that was used is answered without asking again.
class ReedemRewardData {
public:
    MEMBER_ENUM(Error, None, E000, E001, E002, E003)
    static std::string Description(Error error);

    explicit ReedemRewardData(std::string id);
    std::string id, developerData, errorDesc;  // `developerData`: what the player gets
    Error errorCode = Error::None;
    bool isError = true, isCollected = false, didSendAckToServer = false;

    void SetErrorCode(Error error);
    bool WasClaimedBefore() const;
    void Save() const;
};

// Asks the service for a player's code and hands out its reward once. Who can't read the reward takes `isCollected`
// back: the makers may put the code right.
class ReedemReward {
public:
    using ReedemRewardDelegate = engine::Callback<ReedemRewardData&>;
    static void Reedem(const std::string& id, ReedemRewardDelegate callback);

private:
    static void Refuse(ReedemRewardData known, const ReedemRewardDelegate& callback);  // one that was used here
    static void ParseServerResponse(const std::string& told, ReedemRewardData& result);
    static void SendAckToServer(ReedemRewardData result);
};
