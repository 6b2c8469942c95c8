#pragma once
#include <cstdint>
#include <string>

#include "engine/base/JsonForward.h"
#include "online/records/QV_Types.h"

class QV_User;

class QV_ClanJoinRequest {
public:
    std::string id;
    Ptr<QV_User> user;
    bool bAccepted = false, bExpired = false, bReplied = false;
    bool bFailed = false;        // the service couldn't carry out the player's answer
    std::int64_t expiresAt = 0;  // seconds since 1970; 0: never

    std::string userName() const;
    bool IsOpen() const;
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
    void SetFailed() { bAccepted = false, bExpired = bFailed = true, expiresAt = 0; }
};

class QV_ClanJoinRequests {
public:
    List<QV_ClanJoinRequest> requestList;  // in the order in which they came

    List<QV_ClanJoinRequest> Follow(const List<QV_ClanJoinRequest>& told);  // returns the new ones
    int PendingReplies() const;  // number of open requests, without expired ones
    Ptr<QV_ClanJoinRequest> OpenFrom(const std::string& userName) const;
    void RemoveRequests(const std::string& userName);  // closes the requests of a user who has become a member
    void Empty() { *this = {}; }
};
