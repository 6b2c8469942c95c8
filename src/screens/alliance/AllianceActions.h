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

// What the player does with alliances and their members. He is asked first, then he waits for the service, and hears
// how it ended. What changes who belongs to an alliance waits for its turn: one member at a time does so.
namespace AllianceActions {

void Join(Ptr<QV_Clan> clan, const std::string& inviteId);
void Leave();
void Dissolve();
void Found(const TextMap& attributes);                  // and pays for it
bool IsFounding();                                      // the service hasn't said yet whether it worked
void Edit(const TextMap& attributes, Callback<> done);  // done: only when it is changed
void Kick(Ptr<QV_User> member);
void Transfer(Ptr<QV_User> member);
void Promote(Ptr<QV_User> member);  // rookie, member, co-leader
void Demote(Ptr<QV_User> member);
void Answer(Ptr<QV_ClanJoinRequest> request, bool accepts);
void Invite(Ptr<QV_User> user);
bool HasInvited(const std::string& userName);  // a short while ago; who asks to come in himself can be let in
void AskFor(const ItemRequest& wanted);        // the other members

void TellLocked(const std::string& userName);  // the service has locked a member's profile: leaders may remove him
bool TellIfLocked(const OBException& error);  // whether that is why something can't be done; nothing else is to be said

void CloseWithAlliance(PopUpBase& popup);  // once he belongs to none, it means nothing

std::string InvitationTo(const QV_Clan& clan);  // that the player can accept; empty: none

bool MayInvite(const QV_User& user);
bool Leads();                               // the player is owner or co-leader of his alliance
bool MayReturnTo(const QV_Clan& clan);      // also one that he has never left
std::string TellWait(const QV_Clan& clan);  // until then; empty: he may come

}  // namespace AllianceActions
