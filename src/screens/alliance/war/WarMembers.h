#pragma once
#include <string>

#include "config/Localization.h"
#include "screens/alliance/MemberName.h"

// How a member of the player's alliance is called here. Who has left it since keeps his points, not his name.
inline std::string WarMemberName(const std::string& userName) {
    return MemberName(userName, Localize("k_WAR_MEMBER_LEFT"));
}
