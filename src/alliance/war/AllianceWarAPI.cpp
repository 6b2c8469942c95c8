#include "alliance/war/AllianceWarAPI.h"

#include "engine/base/Json.h"
#include "engine/net/Http.h"
#include "online/clan/QV_Clan.h"
#include "online/service/QV_ServerLayer.h"
#include "online/service/QV_SignedIn.h"

static void Ask(const char* path, const QV_Clan& clan, const std::string& leagueId, Json body,
                const AllianceWarAPI::Answer& answer) {
    body.Set("gameId", QV_ServerLayer::QV_GameID);
    body.Set("leagueId", leagueId);
    body.Set("userName", QV_SignedIn::userName);
    body.Set("clanId", clan.id);
    Http::Send(HttpRequest::PostJson(QV_ServerLayer::LeagueBaseUrl + path, body.Print(), 60),
               [answer](const HttpReply& reply) {
                   const Json told = Json::Parse(reply.body).Or({});
                   bool isGood = told["status"].Text() == "ok" && told["data"].IsObject();
                   answer(isGood ? told["data"] : Json(), told["error"]["code"].Int());
               });
}

void AllianceWarAPI::UpdateParticipation(const QV_Clan& clan, const std::string& leagueId, bool bParticipate,
                                         Answer answer) {
    Ask("userParticipate/update", clan, leagueId, Json::Object({{"status", bParticipate ? "1" : "0"}}), answer);
}
void AllianceWarAPI::GetMatchMakeInfo(const QV_Clan& clan, const std::string& leagueId, Answer answer) {
    Ask("fetchOpponentInfo", clan, leagueId, Json::Object(), answer);
}
