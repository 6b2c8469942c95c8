/*
 * Decides whether the player may accept join requests, which takes an owner or co-leader, and
 * derives an alliance's icon number from its customData.
 */
#include "online/clan/AsyncAlliance.h"

#include <algorithm>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncMultiplayer.h"

bool AsyncAlliance::CanAcceptClanJoinRequest() {
    auto* service = QV_AsyncMultiplayer::Instance.Get();
    if (!service || !service->player || !service->player->HasJoinedClan()) return false;
    return service->player->bIsClanOwner || service->player->clanRole == ::ClanRole::co_leader;
}

std::string AsyncAlliance::ClanIcon(const std::string& customData) {
    int number = ParseInt(Json::Parse(customData).Or({})[IconName].Text(), 1);
    // "7" gives "07", and "500" is limited to "132".
    std::string text = std::to_string(std::clamp(number, 1, ICON_COUNT));
    return text.size() < 2 ? "0" + text : text;
}
