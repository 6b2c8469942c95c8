#pragma once
#include <string>

#include "config/Localization.h"
#include "engine/widgets/Widgets.h"
#include "online/clan/QV_Clan.h"
#include "online/frontend/AsyncGameManager.h"
#include "online/frontend/MachineSign.h"
#include "online/records/QV_User.h"
#include "online/service/QV_SignedIn.h"

// What labels call a member of the player's alliance. Who has left it since keeps what he has done, not his name.
inline std::string MemberName(const std::string& userName, const char* unknown = "k_ALLIANCE_FORMER_MEMBER") {
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    Ptr<QV_User> member = clan ? clan->GetMember(userName) : nullptr;
    return member ? MachineSign::Name(*member) : Localize(unknown);
}
// Whoever is busy there now belongs to it, even if he has just come and nobody here knows his name yet.
inline std::string BusyMemberName(const std::string& userName) {
    return MemberName(userName, "k_ALLIANCE_OTHER_MEMBER");
}
