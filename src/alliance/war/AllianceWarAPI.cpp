#include "alliance/war/AllianceWarAPI.h"

#include "online/clan/QV_Clan.h"
#include "online/service/QV_ServerLayer.h"
#include "online/service/QV_SignedIn.h"

AllianceWarAPI::AllianceWarAPI(const QV_Clan& clan, std::string league)
    : gameId(QV_ServerLayer::QV_GameID),
      leagueId(std::move(league)),
      userName(QV_SignedIn::userName),
      clanId(clan.id) {}

std::string UpdateParticipation::Address() const { return QV_ServerLayer::LeagueBaseUrl + std::string(Way.path); }
std::string GetMatchMakeInfo::Address() const { return QV_ServerLayer::LeagueBaseUrl + std::string(Way.path); }

void RivalTold::ReadFrom(const engine::JsonNode& node, engine::JsonReader&) {
    const Json told = node.Copy();
    EventID = told["leagueId"].Text();
    ClanID = told["clanId"].Text();
    ClanName = told["clanName"].Text();
    ClanTag = told["clanTag"].Text();
    ClanOwner = told["clanOwner"].Text();
    ClanData = told["clanData"].Text();
    WarRating = told["warRating"].Double();
    isOver = told["isOver"].Bool();
    otherSide = told["otherSide"].Text();
    timestamp = told["timestamp"].Long();
    m_ActiveMemberInfoList = engine::FromJson<std::vector<ActiveMemberInfo>>(told["members"]).Or({});
    Places = engine::FromJson<std::vector<WarPlace>>(told["places"]).Or({});
}
