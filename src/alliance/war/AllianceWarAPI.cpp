#include "alliance/war/AllianceWarAPI.h"

#include "app/GameManager.h"
#include "engine/base/Json.h"
#include "online/clan/QV_Clan.h"
#include "online/service/QV_ServerLayer.h"
#include "online/service/QV_SignedIn.h"
#include "plugins/internet/Online.h"

static void Ask(QV_API api, const char* path, const QV_Clan& clan, const std::string& leagueId, Json body) {
    if (!Online())
        return QV_API_REQUEST::OnFailureResponse(QV_API_Exception::GetException_NetworkError(api, leagueId), api,
                                                 leagueId);
    body.Set("gameId", QV_ServerLayer::QV_GameID);
    body.Set("leagueId", leagueId);
    body.Set("userName", QV_SignedIn::userName);
    body.Set("clanId", clan.id);
    QV_API_REQUEST(GameManager::Instance.Get(), QV_ServerLayer::LeagueBaseUrl + path, body.Print(), api, leagueId)
        .Execute();
}

void AllianceWarAPI::UpdateParticipation(const QV_Clan& clan, const std::string& leagueId, bool bParticipate) {
    Ask(QV_API::UPDATE_PARTICIPATION, "userParticipate/update", clan, leagueId,
        Json::Object({{"status", bParticipate ? "1" : "0"}}));
}
void AllianceWarAPI::GetMatchMakeInfo(const QV_Clan& clan, const std::string& leagueId) {
    Ask(QV_API::GET_MATCH_MAKE_INFO, "fetchOpponentInfo", clan, leagueId, Json::Object());
}
