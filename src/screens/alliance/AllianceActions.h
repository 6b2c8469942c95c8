#pragma once
#include <string>

#include "engine/base/Ptr.h"

class QV_Clan;
class QV_User;

// What the player does with alliances and their members. He is asked first; AsyncAllianceNotices tells how it ended.
// What changes who belongs to an alliance waits for its turn: one member at a time does so.
namespace AllianceActions {

void Join(Ptr<QV_Clan> clan, const std::string& inviteId);
void Leave();
void Dissolve();
void Kick(Ptr<QV_User> member);
void Transfer(Ptr<QV_User> member);
void Promote(Ptr<QV_User> member);  // rookie, member, co-leader
void Demote(Ptr<QV_User> member);
void Invite(Ptr<QV_User> user);

void TellLocked(const std::string& userName);  // the service has locked a member's profile: leaders may remove him

bool Leads();  // the player is owner or co-leader of his alliance

}  // namespace AllianceActions
