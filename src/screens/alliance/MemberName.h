#pragma once
#include <string>

#include "engine/widgets/Widgets.h"
#include "online/clan/QV_Clan.h"
#include "online/frontend/AsyncGameManager.h"
#include "online/records/QV_User.h"
#include "online/service/QV_SignedIn.h"

// What labels call a member of the player's alliance.
inline std::string MemberName(const std::string& userName, const std::string& ifGone) {
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    Ptr<QV_User> member = clan ? clan->GetMember(userName) : nullptr;
    return engine::UILabel::Plain(member ? AsyncGameManager::GetUserName(*member) : ifGone);
}
inline std::string MemberName(const std::string& userName) { return MemberName(userName, userName); }
