#pragma once
#include <cstdint>
#include <set>
#include <string>

#include "engine/base/Event.h"
#include "engine/base/JsonForward.h"
#include "online/records/QV_Types.h"

class QV_Clan;

class QV_ClanInvite {
public:
    std::string id;  // id of the alliance
    std::string inviteID;
    ::ClanRole role = ::ClanRole::member;
    Ptr<QV_Clan> clan;
    std::string sender, senderName;  // the member who sent the invitation; empty if unknown
    bool bAccepted = false, bExpired = false, bReplied = false;
    std::int64_t expiresAt = 0;  // seconds since 1970; 0: never
    double timeRemaining = 0;    // seconds; 0 if the invitation never ends

    bool IsValid() const { return !bExpired && !bReplied; }
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};

// The invitations that the player has received, in the order in which they came.
class QV_ClanInvites {
public:
    static inline Event<const List<QV_ClanInvite>& /*the open ones*/> OnInvitesEvent;
    List<QV_ClanInvite> inviteList;

    // Replaces the list by the invitations in the service's answer, without those that RemoveClanInvites has removed.
    // Returns the new list.
    List<QV_ClanInvite> Follow(const List<QV_ClanInvite>& told);
    int PendingReplies() const;
    Ptr<QV_ClanInvite> GetInvite(const std::string& inviteID) const;
    List<QV_ClanInvite> GetClanInvites(const std::string& clanId) const;
    // The latest invitation, or null if it can't be accepted.
    Ptr<QV_ClanInvite> OpenFrom(const std::string& clanId) const;
    void SetAccepted(const std::string& clanId);
    void RemoveClanInvites(const std::string& clanId);  // forgets the invitations of this alliance for good
    void Update(double seconds);

private:
    std::set<std::string> seen_;
};
