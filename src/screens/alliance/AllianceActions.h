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

// What the player can do with alliances and their members.
namespace AllianceActions {

void Join(Ptr<QV_Clan> clan, const std::string& inviteId);
void Leave();
void Dissolve();
void Found(const TextMap& attributes);
bool IsFounding();  // the service hasn't answered the request to found an alliance yet
void Edit(const TextMap& attributes, Callback<> done);  // `done` is called only if the service has accepted the changes
void Kick(Ptr<QV_User> member);
void Transfer(Ptr<QV_User> member);
void Promote(Ptr<QV_User> member);  // by one role: a rookie becomes a member, a member a co-leader
void Demote(Ptr<QV_User> member);
void Answer(Ptr<QV_ClanJoinRequest> request, bool accepts);
void Invite(Ptr<QV_User> user);
void AskFor(const ItemRequest& wanted);  // asks the other members for an item

void TellLocked(const std::string& userName);
// Whether this error names a player whose profile is locked. Tells the player so, unless the locked profile is the
// player's own.
bool TellIfLocked(const OBException& error);

void CloseWithAlliance(PopUpBase& popup);

// How long the player must still wait before returning to this alliance, as a text. Empty if there is no need to wait.
std::string TellWait(const QV_Clan& clan);

}  // namespace AllianceActions
