#pragma once
#include <string>

#include "engine/base/Ptr.h"

class QV_User;

// What players are called where others read it, and whether this one has a name of his own.
struct PlayerNames {
    static bool IsFBLinked();
    static bool IsGuest();                      // signed in with a name that nobody chose
    static bool IsNoTGuest();                   // signed in with a name of one's own
    static bool IsUserWithArbitraryUserName();  // that a social account has brought, or an older game allowed
    static std::string GetUserName();           // to show
    static std::string GetUserName(const QV_User& user);
    // Who is or was in the player's alliance, or is his friend. Null for others.
    static Ptr<QV_User> Find(const std::string& userName);
    // As one of these is called now; of others only what was heard last is known.
    static std::string Of(const std::string& userName, const std::string& heard);
};
