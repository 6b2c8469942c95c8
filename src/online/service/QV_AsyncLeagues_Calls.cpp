#include "config/GameSwitches.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/net/Http.h"
#include "online/backend/QV_ServerLayer.h"
#include "online/records/LeagueCalls.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/service/QV_AsyncLeagues.h"
#include "online/service/QV_AsyncMultiplayer.h"

using S = QV_AsyncMultiplayer;
using Status = QV_LeagueStatus;
using Layer = QV_ServerLayer;

std::string GetLeagues::Address() const {
    return status == Status::Started    ? Layer::RunningLeaguesUrl_QV
           : status == Status::UpComing ? Layer::UpcomingLeaguesUrl_QV
                                        : Layer::CompletedLeaguesUrl_QV;
}
std::string GetLeagues::Body() const {
    const QV_Player& player = *S::Player();
    Json body = Json::Object({{"gameId", Layer::QV_GameID},
                              {"uniqueId", Layer::QV_DeviceID},
                              {"version", Layer::QV_Version},
                              {"appId", Layer::AppId},
                              {"criteria", engine::ToJson(*player.profileScores)}});
    if (!player.existingLeagues.empty() && status != Status::UpComing)
        body.Set("existingLeagues", engine::ToJson(player.existingLeagues));
    if (TextMap known = player.leagues->GetLeagueHashCode(); !known.empty())
        body.Set("leagueHashCode", engine::ToJson(known));
    if (status == Status::UpComing) body.Set("count", 10);
    if (status == Status::Completed) {
        body.Set("count", GameSwitches::Now().m_FinishedEventsAskedFor);
        body.Set("expiredDurationSec", GameSwitches::Now().m_FinishedEventAskedHours * 3600);
    }
    Log::Debug("Online", "leagues are asked for by {}", body.Print());
    return body.Print();
}
void GetLeagues::Keep(const Reply& now) const {
    QV_Leagues& known = *S::Player()->leagues;
    List<QV_League> found;
    for (auto& told : now.leagues)
        if (Ptr<QV_League> league = known.AddLeague(told, status)) league->bIsEligible = true, found.push_back(league);
    if (now.count < 1)  // no league is new or has changed
        found = status == Status::Started    ? known.RunningLeagues()
                : status == Status::UpComing ? known.UpcomingLeagues()
                                             : known.CompletedgLeagues();
    QV_AsyncLeagues::OnLeaguesEvent(found, false);
}

// Leagues whose id is a number come from the game's main service, for which the empty address stands.
std::string GetLeague::Address() const {
    bool isInHouse = QV_AsyncLeagues::IsLeagueInHouse(league);
    if (!isInHouse && S::IsNumeric(league)) return "";
    return Layer::LeagueInfoUrl_QV + (isInHouse ? "/inhouse/" : "/ob/") + Http::EscapePart(league) + "?" +
           Http::EncodeForm({{"gameId", Layer::QV_GameID}, {"appId", Layer::AppId}});
}
void GetLeague::Keep(const Reply& now) const { QV_AsyncLeagues::Instance->Follow(now, !Address().empty()); }

JoinLeague JoinLeague::Own(const QV_League& league) {
    UserId me = S::Me();
    bool asClan = league.bIsClanGroupingBased && Layer::IsClanEnabled;
    if (!asClan) return {league.id, me.mode, me.id, {}};
    return {league.id, "groups:clan", S::ClanId(), {{"mode", me.mode}, {"id", me.id}}};
}
void JoinLeague::Keep(const Reply& now) const {
    Ptr<QV_League> known = now.segment ? QV_AsyncLeagues::Instance->FindLeague((*now.segment)->leagueId) : nullptr;
    if (!known) return;
    known->groupInfo = *now.segment;
    QV_AsyncLeagues::OnLeagueGroupEvent(known);
}
