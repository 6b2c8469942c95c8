#pragma once
#include <string>

#include "config/Localization.h"
#include "online/frontend/MachineSign.h"
#include "online/frontend/PlayerNames.h"
#include "online/records/QV_User.h"

// The name to show for a present or former member of the player's alliance. The game forgets the names of members who
// have left long ago, but still lists what they have done.
inline std::string MemberName(const std::string& userName, const char* unknown = "k_ALLIANCE_FORMER_MEMBER") {
    Ptr<QV_User> known = PlayerNames::Find(userName);
    return known ? MachineSign::Name(*known) : Localize(unknown);
}
// The name of a member who is doing something in the alliance now. If the game doesn't know the name yet, the member
// has only just joined, so this doesn't say "former member".
inline std::string BusyMemberName(const std::string& userName) {
    return MemberName(userName, "k_ALLIANCE_OTHER_MEMBER");
}
