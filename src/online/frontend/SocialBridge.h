#pragma once
#include <string>

#include "engine/base/Event.h"
#include "online/records/SocialCalls.h"

// The connection to the provider of social accounts. Another provider would only need another version of this file. The
// player stays signed in until he signs out or his token ends.
namespace SocialBridge {

enum class Outcome { SignedIn, WrongPassword, NameTaken, NoAnswer };
using Done = Callback<Outcome>;

void Login(const std::string& name, const std::string& password, bool isNew, Done done);
void Logout();
// The request with which the service must hear of it first, if the player has used the account.
LeaveSocial Leaving(bool alsoProfile);
void Renew(Callback<> done = {});  // stays signed in for longer, unless the service doesn't know the account any more
bool IsSignedIn();
SocialAccount Account();  // empty if nobody is signed in

}  // namespace SocialBridge
