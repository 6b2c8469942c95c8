#pragma once
#include <string>

#include "config/Localization.h"
#include "online/frontend/MachineSign.h"
#include "online/frontend/PlayerNames.h"
#include "online/records/QV_User.h"

// What labels call somebody who is or was in the player's alliance. Who has left it long ago keeps what he has done,
// not his name.
inline std::string MemberName(const std::string& userName, const char* unknown = "k_ALLIANCE_FORMER_MEMBER") {
    Ptr<QV_User> known = PlayerNames::Find(userName);
    return known ? MachineSign::Name(*known) : Localize(unknown);
}
// Whoever is busy there now belongs to it, even if he has just come and nobody here knows his name yet.
inline std::string BusyMemberName(const std::string& userName) {
    return MemberName(userName, "k_ALLIANCE_OTHER_MEMBER");
}
