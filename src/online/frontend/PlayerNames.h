#pragma once
#include <string>

#include "engine/base/Ptr.h"

class QV_User;

struct PlayerNames {
    static bool IsFBLinked();
    static bool IsGuest();     // signed in with a generated name, and without a social account
    static bool IsNoTGuest();  // signed in with a chosen name or a social account
    // The player's user name is the number of a social account, or has characters that new names can't have.
    static bool IsUserWithArbitraryUserName();
    static std::string GetUserName();
    static std::string GetUserName(const QV_User& user);
    // Finds a friend, a member of the player's alliance, or a former member whom the alliance's news still mention.
    // Null for others.
    static Ptr<QV_User> Find(const std::string& userName);
    // The present name, if Find knows the user. Otherwise `heard`, the name that was last heard.
    static std::string Of(const std::string& userName, const std::string& heard);
};
