#include "alliance/war/AllianceWarAPI.h"

#include "engine/base/Text.h"
#include "online/backend/OBException.h"
#include "online/backend/QV_ServerLayer.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanProfileScores.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Player.h"

using Layer = QV_ServerLayer;

static Json ScoresOf(const QV_Clan& clan) {
    Json scores = engine::ToJson(*clan.profileScores);
    scores.Set("type", "QV_ClanProfileScores");
    scores.Set("id", clan.id), scores.Set("name", clan.name), scores.Set("tag", clan.tag);
    scores.Set("country", clan.country), scores.Set("latitude", 0), scores.Set("longitude", 0);
    return scores;
}

AllianceWarAPI::AllianceWarAPI(const QV_Clan& clan, const std::string& leagueId) {
    Ptr<QV_League> league = QV_SignedIn::Player()->leagues->GetLeague(leagueId);
    Ptr<QV_LeaderboardConfig> ofClans, ofMembers;
    if (league)
        for (auto& board : league->leaderboardConfigs) (board->IsClanBased() ? ofClans : ofMembers) = board;
    std::string counted = ofClans ? ofClans->scoreParam() : "";
    for (const char* how : {"sum_", "avg_"}) counted = engine::Replace(counted, how, "");
    asker = Json::Object({{"gameId", Layer::QV_GameID},
                          {"uniqueId", Layer::QV_DeviceID},
                          {"version", Layer::QV_Version},
                          {"appId", Layer::AppId},
                          {"leagueId", leagueId},
                          {"leagueCategory", NameOf(league ? league->Category : QV_LeagueCategory::none)},
                          {"userName", QV_SignedIn::userName},
                          {"clanId", clan.id},
                          {"clanName", clan.name},
                          {"clanTag", clan.tag.empty() ? Json() : Json(clan.tag)},
                          {"clanPrivacy", NameOf(clan.privacy)},
                          {"clanOwner", clan.owner ? clan.owner->userName : ""},
                          {"clanProfileScore", ScoresOf(clan)},
                          {"lbId", ofClans ? ofClans->id : ""},
                          {"scoreParam", Trim(counted)},
                          {"scoreField", ofClans ? ofClans->field : ""},
                          {"memberLbId", ofMembers ? ofMembers->id : ""}});
}

std::string UpdateParticipation::Body() const {
    Json body = asker;
    body.Set("status", status);
    return body.Print();
}
bool GetParticipation::IsAnsweredBy(const Json& told) const {
    auto isSame = [&](const char* member) { return told[member].Text() == asker[member].Text(); };
    return isSame("leagueId") && isSame("clanId") && !told["userName"].Text().empty();
}
std::string GetParticipation::Address() const { return QV_ServerLayer::LeagueBaseUrl + std::string(Way.path); }
std::string Participate::Address() const { return QV_ServerLayer::LeagueBaseUrl + std::string(Way.path); }
std::string UpdateParticipation::Address() const { return QV_ServerLayer::LeagueBaseUrl + std::string(Way.path); }
std::string GetMatchMakeInfo::Address() const { return QV_ServerLayer::LeagueBaseUrl + std::string(Way.path); }
bool GetMatchMakeInfo::IsAnsweredBy(const Reply& told) const {
    return told.IsValid() && told.EventID == asker["leagueId"].Text() && told.ClanID != asker["clanId"].Text();
}
bool GetMatchMakeInfo::HasNoOpponent(const OBException& refusal) {
    return refusal.err_code >= 1012 && refusal.err_code <= 1014;
}
