#pragma once
#include <string>

#include "config/Localization.h"
#include "engine/widgets/Widgets.h"
#include "online/clan/QV_Clan.h"
#include "online/frontend/AsyncGameManager.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncMultiplayer.h"

// How a member of the player's alliance is called here. Who has left it since keeps his points, not his name.
inline std::string WarMemberName(const std::string& userName) {
    Ptr<QV_Clan> clan = QV_AsyncMultiplayer::Instance->Clan();
    Ptr<QV_User> member = clan ? clan->GetMember(userName) : nullptr;
    return member ? engine::UILabel::Plain(AsyncGameManager::GetUserName(*member)) : Localize("k_WAR_MEMBER_LEFT");
}
