#include "progression/versus/SponsoredEvent.h"

#include <fmt/format.h>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "fight/match/Fight.h"
#include "online/records/QV_League.h"
#include "online/records/QV_LeagueConfigs.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_ServerLayer.h"
#include "online/service/QV_SignedIn.h"
#include "plugins/manager/ProjectManager.h"
#include "plugins/native/DeviceInfoManager.h"
#include "progression/events/EventData.h"
#include "progression/versus/PvPProgressionData.h"
#include "save/PlayerProgressionData.h"

namespace {

HttpRequest ToLeagues(const char* path, const Json& body, double deadline) {
    HttpRequest request = HttpRequest::PostJson(QV_ServerLayer::LeagueBaseUrl + path, body.Print());
    request.deadline = deadline;
    return request;
}
const std::string& OwnUserName() { return QV_SignedIn::Player()->userName; }
std::string OrNA(const std::string& text) { return text.empty() ? "NA" : text; }

}  // namespace

HttpRequest SponsoredEvent::SignUp(const EventData& event, const SponsorContact& contact) {
    return ToLeagues("leaguePromo",
                     Json::Object({{"gameId", ProjectManager::Instance().GameId()},
                                   {"obLeagueId", event.LeagueID()},
                                   {"email", contact.email},
                                   {"mob", contact.phone},
                                   {"obUserName", OwnUserName()},
                                   {"name", contact.name},
                                   {"deviceId", OrNA(DeviceInfoManager::GetDeviceUniqueIdentifier())}}),
                     20);
}

HttpRequest SponsoredEvent::Progress(const EventData& event) {
    const auto& records = PlayerProgressionData::Instance->m_PvPProgressionData->m_EventSpecificDataHandler;
    auto record = records.GetEventSpecificData(event.LeagueID());
    bool hasBoard = event.league && !event.league->leaderboardConfigs.empty();
    return ToLeagues("setLeaguePromoScore",
                     Json::Object({{"gameId", ProjectManager::Instance().GameId()},
                                   {"obLeagueId", event.LeagueID()},
                                   {"obUserName", OwnUserName()},
                                   {"score", NumberText(event.Score())},
                                   {"fightWinCount", record ? NumberText(record->m_WinCount) : "ERR"},
                                   {"lbId", hasBoard ? event.league->leaderboardConfigs.front()->id : "NA"},
                                   {"totalFightTime", fmt::format("{:.2f}", Fight::Current().m_fightTime)}}),
                     25);
}

bool SponsoredEvent::IsAccepted(const HttpReply& reply) {
    Result<Json> answer = Json::Parse(reply.body);
    return reply.status == 200 && answer && (*answer)["status"].Text() == "ok";
}
