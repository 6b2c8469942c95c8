#pragma once
#include <cstdint>
#include <string>

#include "online/records/QV_Types.h"

class EventData;
class QV_Clan;
class QV_User;

// The rules on who belongs to an alliance: who leads and inherits it, who may come, and what the player loses by
// leaving.
namespace AllianceMembership {

bool Leads();                       // whether the player is owner or co-leader of an alliance
::ClanRole Above(::ClanRole role);  // from rookie to member to co-leader
::ClanRole Below(::ClanRole role);
// The member who becomes owner when the player leaves: of the others, the one who has earned the most points for the
// alliance.
Ptr<QV_User> Heir(const QV_Clan& clan);

// --- leaving. A player who has left an alliance, or was removed from it, can't return for some hours, even if invited.
std::int64_t HoursAway();
std::int64_t SecondsUntilReturn(std::int64_t left);  // `left`: when the player has left; 0: never
std::int64_t SecondsUntilReturn(const QV_Clan& clan);
// Whether the player can join this alliance again; also true if the player has never left it.
bool MayReturnTo(const QV_Clan& clan);
// The running duel between alliances in which the player has won points, and so can't leave the alliance before its
// end. Null: there is none.
Ptr<EventData> HoldingDuel();
// Texts about prizes that the player would lose. An alliance is also dissolved when its last member leaves.
std::string WhatIsLost(bool isDissolved);

// --- invitations
std::string InvitationTo(const QV_Clan& clan);  // id of an invitation that the player can accept, or empty
bool MayInvite(const QV_User& user);
// Whether the player has invited this user a short while ago. A user who has asked to join can be accepted instead.
bool HasInvited(const std::string& userName);

}  // namespace AllianceMembership
