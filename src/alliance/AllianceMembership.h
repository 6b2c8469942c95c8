#pragma once
#include <cstdint>
#include <string>

#include "online/records/QV_Types.h"

class EventData;
class QV_Clan;
class QV_User;

namespace AllianceMembership {

bool Leads();
::ClanRole Above(::ClanRole role);  // one step up from this role; leaders and co-leaders stay what they are
::ClanRole Below(::ClanRole role);
// The member who gets the alliance when its owner, the player, leaves: the one who has earned the most loyalty in it.
Ptr<QV_User> Heir(const QV_Clan& clan);

// A player who has left an alliance, or was removed from it, can't return for some hours, even if invited.
std::int64_t HoursAway();
std::int64_t SecondsUntilReturn(std::int64_t left);  // `left`: when the player left the alliance; 0: never
std::int64_t SecondsUntilReturn(const QV_Clan& clan);
// Whether the player can join this alliance again; also true if the player has never left it.
bool MayReturnTo(const QV_Clan& clan);
// The running duel between alliances in which the player has won points, and so can't leave the alliance. Null: there
// is none.
Ptr<EventData> HoldingDuel();
std::string WhatIsLost(bool isDissolved);

std::string InvitationTo(const QV_Clan& clan);  // id of an invitation that the player can accept, or empty
bool MayInvite(const QV_User& user);
// Whether the player has invited this user, and the invitation is still valid. False if the user has asked to join the
// alliance.
bool HasInvited(const std::string& userName);

}  // namespace AllianceMembership
