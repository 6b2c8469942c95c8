#pragma once
#include <string>

#include "config/Localization.h"
#include "online/frontend/MachineSign.h"
#include "online/frontend/PlayerNames.h"
#include "online/records/QV_User.h"

// The name of a present or former member of the player's alliance. If the game doesn't know it, the text with the key
// `unknown`.
inline std::string MemberName(const std::string& userName, const char* unknown = "k_ALLIANCE_FORMER_MEMBER") {
    Ptr<QV_User> known = PlayerNames::Find(userName);
    return known ? MachineSign::Name(*known) : Localize(unknown);
}
// For somebody who is a member now: without a known name this says "another member", not "a former member".
inline std::string BusyMemberName(const std::string& userName) {
    return MemberName(userName, "k_ALLIANCE_OTHER_MEMBER");
}
