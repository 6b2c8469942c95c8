#pragma once
#include <cstdint>
#include <set>
#include <string>

#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

namespace engine {
class JsonReader;
struct JsonNode;
}  // namespace engine
class QV_Clan;

// An alliance invites the player.
class QV_ClanInvite {
public:
    std::string id;                        // of the alliance
    std::string inviteID;                  // of the invitation
    ::ClanRole role = ::ClanRole::member;  // that it offers
    Ptr<QV_Clan> clan;
    std::string sender, senderName;  // the member who has sent it; empty when the service doesn't tell
    bool bAccepted = false, bExpired = false, bReplied = false;
    std::int64_t expiresAt = 0;  // seconds since 1970; 0: never
    double timeRemaining = 0;    // seconds; of one that never ends, none are counted

    bool IsValid() const { return !bExpired && !bReplied; }
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};

// The invitations that the player has received, in the order in which they came. Which of them he hasn't seen yet his
// inbox knows.
class QV_ClanInvites {
public:
    static inline Event<const List<QV_ClanInvite>& /*new or changed*/> OnInvitesEvent;  // they were asked for
    List<QV_ClanInvite> inviteList;

    // Those that are open now, but for those that were settled before. The others go, as with a dissolved alliance.
    List<QV_ClanInvite> Follow(const List<QV_ClanInvite>& told);
    int PendingReplies() const;
    Ptr<QV_ClanInvite> GetInvite(const std::string& inviteID) const;
    List<QV_ClanInvite> GetClanInvites(const std::string& clanId) const;
    Ptr<QV_ClanInvite> OpenFrom(const std::string& clanId) const;  // the latest, if it can be accepted
    void SetAccepted(const std::string& clanId);                   // all of that alliance
    void RemoveClanInvites(const std::string& clanId);             // they never come again
    void Update(double seconds);

private:
    std::set<std::string> seen_;
};
