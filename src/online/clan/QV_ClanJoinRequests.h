#pragma once
#include <cstdint>
#include <string>

#include "online/records/QV_Types.h"

class QV_User;
struct OBClanMembershipRequest;

// Somebody asks to be taken into the player's alliance.
class QV_ClanJoinRequest {
public:
    std::string id;
    Ptr<QV_User> user;
    bool bAccepted = false, bExpired = false, bReplied = false;
    bool bFailed = false;        // the answer could not be given
    std::int64_t expiresAt = 0;  // seconds since 1970; 0: never

    std::string userName() const;
    bool IsOpen() const { return !bReplied && !bExpired && user; }
    void CopyFrom(const OBClanMembershipRequest& request);
    OBClanMembershipRequest ToBackend() const;
    void SetFailed() { bAccepted = false, bExpired = bFailed = true; }
};

class QV_ClanJoinRequests {
public:
    List<QV_ClanJoinRequest> requestList;  // in the order in which they came
    std::uint64_t lastTimeStamp = 0;       // when the service was last asked, seconds since 1970
    bool bIsBusy = false;                  // it is being asked

    // The entry, new or brought up to date.
    Ptr<QV_ClanJoinRequest> AddRequest(const OBClanMembershipRequest& request, bool& isNew);
    int PendingReplies() const;
    bool IsJoiningRequestPresent(const std::string& userName) const;
    void RemoveRequests(const std::string& userName);  // he is a member now: nothing is left to answer
    void Empty() { *this = {}; }
};
