#include "progression/versus/SponsoredEvent.h"

#include <fmt/format.h>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "fight/match/Fight.h"
#include "online/backend/QV_ServerLayer.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_League.h"
#include "online/records/QV_LeagueConfigs.h"
#include "online/records/QV_Player.h"
#include "platform/native/DeviceInfoManager.h"
#include "progression/events/EventData.h"
#include "progression/versus/PvPProgressionData.h"

using Layer = QV_ServerLayer;

SignUpWithSponsor::SignUpWithSponsor(const EventData& event)
    : gameId(Layer::QV_GameID),
      obLeagueId(event.LeagueID()),
      obUserName(QV_SignedIn::Player()->userName),
      deviceId(DeviceInfoManager::GetDeviceUniqueIdentifier()) {}
std::string SignUpWithSponsor::Address() const { return Layer::LeagueBaseUrl + std::string(Way.path); }
std::string SignUpWithSponsor::Body() const { return engine::PrintJson(*this); }

TellSponsorOfProgress::TellSponsorOfProgress(const EventData& event)
    : gameId(Layer::QV_GameID),
      obLeagueId(event.LeagueID()),
      obUserName(QV_SignedIn::Player()->userName),
      score(NumberText(PvPProgressionData::Own().PointsIn(event))),
      fightWinCount("ERR"),
      lbId("NA"),
      totalFightTime(fmt::format("{:.2f}", Fight::Current().m_fightTime)) {
    const auto& records = PvPProgressionData::Own().m_EventSpecificDataHandler;
    if (auto record = records.GetEventSpecificData(event.LeagueID())) fightWinCount = NumberText(record->m_WinCount);
    if (event.league && !event.league->leaderboardConfigs.empty()) lbId = event.league->leaderboardConfigs.front()->id;
}
std::string TellSponsorOfProgress::Address() const { return Layer::LeagueBaseUrl + std::string(Way.path); }
std::string TellSponsorOfProgress::Body() const { return engine::PrintJson(*this); }
