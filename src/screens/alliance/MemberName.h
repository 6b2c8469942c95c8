#pragma once
#include <string>

#include "config/Localization.h"
#include "online/frontend/MachineSign.h"
#include "online/frontend/PlayerNames.h"
#include "online/records/QV_User.h"

// The name of a present or former member of the player's alliance, or the text `unknown` if the game doesn't know the
// name.
inline std::string MemberName(const std::string& userName, const char* unknown = "k_ALLIANCE_FORMER_MEMBER") {
    Ptr<QV_User> known = PlayerNames::Find(userName);
    return known ? MachineSign::Name(*known) : Localize(unknown);
}
// A member who is active but whose name is unknown has only just joined, so this doesn't say "former member".
inline std::string BusyMemberName(const std::string& userName) {
    return MemberName(userName, "k_ALLIANCE_OTHER_MEMBER");
}
