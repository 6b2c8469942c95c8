#pragma once
#include <string>

#include "engine/base/Event.h"
#include "online/records/SocialCalls.h"

// The player's account outside his profile. All that the game wants of whoever keeps such accounts goes through here:
// another one would take this file's place, and nothing above it would change. Who is signed in stays so until he
// leaves, or his token ends.
namespace SocialBridge {

enum class Outcome { SignedIn, WrongPassword, NameTaken, NoAnswer };
using Done = Callback<Outcome>;

void Login(const std::string& name, const std::string& password, bool isNew, Done done);
void Logout();
LeaveSocial Leaving(bool alsoProfile);  // what the service has to hear before that, once he has played with the account
void Renew(Callback<> done = {});       // who plays on stays signed in, unless the service has forgotten him
bool IsSignedIn();
SocialAccount Account();  // empty while nobody is signed in

}  // namespace SocialBridge
