#pragma once
#include <string>

#include "engine/base/Event.h"
#include "online/records/SocialCalls.h"

namespace SocialBridge {

enum class Outcome { SignedIn, WrongPassword, TooManyTries, NameTaken, NoAnswer };
using Done = Callback<Outcome>;

// Signs in to an account, or creates it if `isNew`. This machine can't use the account before `Use` is called.
void Login(const std::string& name, const std::string& password, bool isNew, Done done);
void Logout();
// With `alsoProfile`, this machine can't use the profile that is linked with the account any more, either.
LeaveSocial Leaving(const SocialAccount& account, bool alsoProfile = true);
bool IsTyped();  // the player has typed the account's password since the start of the game
// Lets this machine use the account and its profile. If the service refuses, the player is signed out of the account.
void Use(Callback<bool> done = {});
void Leave();  // without an answer from the service the account stays stored, so call it again later
void LeaveIn(const std::string& folder);  // leaves the account of another player, whose files are in `folder`
bool IsSignedIn();
SocialAccount Account();  // also an account whose token has ended; empty if there is none

}  // namespace SocialBridge
