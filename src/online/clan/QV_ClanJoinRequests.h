#pragma once
#include <cstdint>
#include <string>

#include "online/records/QV_Types.h"

namespace engine {
class JsonReader;
struct JsonNode;
}  // namespace engine
class QV_User;

// Somebody asks to be taken into the player's alliance.
class QV_ClanJoinRequest {
public:
    std::string id;
    Ptr<QV_User> user;
    bool bAccepted = false, bExpired = false, bReplied = false;
    bool bFailed = false;        // the answer could not be given
    std::int64_t expiresAt = 0;  // seconds since 1970; 0: never

    std::string userName() const;
    bool IsOpen() const;  // to an answer
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
    void SetFailed() { bAccepted = false, bExpired = bFailed = true, expiresAt = 0; }
};

class QV_ClanJoinRequests {
public:
    List<QV_ClanJoinRequest> requestList;  // in the order in which they came

    List<QV_ClanJoinRequest> Follow(const List<QV_ClanJoinRequest>& told);  // those that are new
    int PendingReplies() const;                                             // without those whose time is over
    Ptr<QV_ClanJoinRequest> OpenFrom(const std::string& userName) const;    // or none
    void RemoveRequests(const std::string& userName);  // he is a member now: nothing is left to answer
    void Empty() { *this = {}; }
};
