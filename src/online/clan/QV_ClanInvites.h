#pragma once
#include <cstdint>
#include <set>
#include <string>

#include "online/records/QV_Types.h"

class QV_Clan;
struct OBGroupInvite;

// An alliance invites the player.
class QV_ClanInvite {
public:
    static constexpr const char* ClanInviteTag =
        "<<|^|>>_";  // before the alliance's id: the tag of a join by invitation

    std::string id;                        // of the alliance
    std::string inviteID;                  // of the invitation
    ::ClanRole role = ::ClanRole::member;  // that it offers
    Ptr<QV_Clan> clan;
    bool bAccepted = false, bExpired = false, bReplied = false;
    bool IsRecent = false;  // it came since the player has last looked
    std::int64_t sentTimestamp = 0;
    std::int64_t expiresAt = 0;  // seconds since 1970; 0: never
    double timeRemaining = 0;    // seconds; of one that never ends, none are counted

    bool IsValid() const { return !bExpired && !bReplied; }
    void CopyFrom(const OBGroupInvite& invite);
};

// The invitations that the player has received, in the order in which they came.
class QV_ClanInvites {
public:
    List<QV_ClanInvite> inviteList;
    std::int64_t LatestInviteTimestamp = 0;  // when the newest one that was marked as recent was sent

    Ptr<QV_ClanInvite> AddInviteRequest(const OBGroupInvite& invite);  // none for one that was settled before
    int PendingReplies() const;
    Ptr<QV_ClanInvite> GetInvite(const std::string& inviteID) const;
    List<QV_ClanInvite> GetClanInvites(const std::string& clanId) const;
    void SetAccepted(const std::string& clanId);        // all of that alliance
    void RemoveClanInvites(const std::string& clanId);  // they never come again
    void RefreshLatestInviteTimestamp();
    void Update(double seconds);

private:
    std::set<std::string> seen_;
};
