#pragma once
#include <string>

#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class QV_Clan;
class QV_ClanJoinRequest;
class QV_User;
struct ItemRequest;
struct OBException;
class PopUpBase;

// What the player can do with alliances and their members. Each action first asks the player, then waits for the
// service, and shows the result. Actions that change who belongs to an alliance are made by one member at a time.
namespace AllianceActions {

void Join(Ptr<QV_Clan> clan, const std::string& inviteId);
void Leave();
void Dissolve();
void Found(const TextMap& attributes);                  // also pays the price
bool IsFounding();                                      // the service hasn't answered yet
void Edit(const TextMap& attributes, Callback<> done);  // `done` is called only if the service has accepted the changes
void Kick(Ptr<QV_User> member);
void Transfer(Ptr<QV_User> member);
void Promote(Ptr<QV_User> member);  // from rookie to member to co-leader
void Demote(Ptr<QV_User> member);
void Answer(Ptr<QV_ClanJoinRequest> request, bool accepts);
void Invite(Ptr<QV_User> user);
void AskFor(const ItemRequest& wanted);  // asks the other members for an item

// Tells the player that the service has locked a member's profile, so that leaders can remove that member.
void TellLocked(const std::string& userName);
// Whether a locked profile was the reason for this error. If so, the player is told already.
bool TellIfLocked(const OBException& error);

void CloseWithAlliance(PopUpBase& popup);  // closes the popup when the player has left his alliance

// Says how long the player has to wait until he can return; empty if he needn't wait.
std::string TellWait(const QV_Clan& clan);

}  // namespace AllianceActions
