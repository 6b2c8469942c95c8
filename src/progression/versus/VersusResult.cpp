#include "progression/versus/VersusResult.h"

#include <algorithm>

#include "app/GameManager.h"
#include "characters/CharacterDetails.h"
#include "characters/GameParts.h"
#include "characters/PlayerInventory.h"
#include "characters/TeamSystem.h"
#include "economy/Boosts.h"
#include "economy/RewardAnalyser.h"
#include "online/records/QV_Session.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "plugins/manager/PluginsManager.h"
#include "progression/EpisodeNode.h"
#include "progression/events/EventData.h"
#include "progression/versus/PvPProgressionData.h"
#include "progression/versus/PvPSeasons.h"
#include "progression/versus/VersusBout.h"
#include "progression/versus/VersusRewards.h"
#include "save/PlayerData.h"
#include "save/PlayerProgressionData.h"

namespace {

PvPProgressionData& Progress() { return *PlayerProgressionData::Instance->m_PvPProgressionData; }

float Strength(const std::vector<Ptr<CharacterDetails>>& team) {
    float sum = 0;
    for (const auto& robot : team) sum += robot->m_CharRatingClassBonus;
    return sum;
}

// The boost that runs, in percent.
float Boost() {
    auto boost = PlayerData::Instance->m_PlayerInventory->GetActiveBoostOfType(eVSBoostType::DEFAULT);
    return boost ? boost->m_Param1 : 0;
}

// With a league the points go to its board.
void Tell(const VersusBout& bout, Ptr<QV_League> league, double points, const std::string& tag) {
    auto service = QV_AsyncMultiplayer::Instance;
    if (!service || !service->isPlayerValid()) return;
    auto opponent = Make<QV_User>();
    opponent->userName = bout.opponent->m_username;
    Ptr<QV_Session> session = service->CreateSession(opponent, nullptr, league);
    if (!session) return;
    session->gameType = NameOf(bout.mode);
    session->result = QV_Result_Type::Win;
    session->from.score = points;
    session->bTempSession = GameManager::Instance->m_obTempSessionEnabled == 1;
    service->SendSession(session, tag);
}

// Below the lowest score that counts, points are kept here; the fight that reaches it brings them all.
void ScoreInEvent(const VersusBout& bout, int unboosted) {
    EventData& event = *bout.event;
    bool isLimited = PluginsManager::GetVariableNumber("EVT_DELTA_SCORE_CHECK_ACTIVE") == 1;
    if (isLimited && event.ValidateDeltaScore(unboosted) == 0) return;
    double before = std::max(0.0, event.Score()), now = before + bout.points;
    Progress().m_EventSpecificDataHandler.Of(event).m_locScore = now;
    if (event.IsScoreLessMinScoreForLB(now)) return void(event.UpdateProgress(event.rank, now));
    Tell(bout, event.league, event.IsScoreLessMinScoreForLB(before) ? now : bout.points, event.LeagueID());
}

void GiveReward() {
    const EpisodeNode* node = GameManager::Instance->m_episodeNode;
    if (node) RewardAnalyser::ProcessRewardList(node->m_nodeFightList[0]->m_reward.m_ItemList, 1, "REWARD_PVP");
}

void Lose(const VersusBout& bout) {
    Progress().m_PvPStatsData.Lose(bout.mode);
    if (!bout.event) return;
    EventSpecificData& record = Progress().m_EventSpecificDataHandler.Of(*bout.event);
    ++record.m_LoseCount;
    record.m_Winsteak = record.m_IsDeathSquad = 0;
}

int Points(const VersusBout& bout, float boost) {
    auto squad = bout.Squad();
    if (!bout.event) return VersusRespect::OfSingle(Strength(squad), Strength(bout.opponent->GetTeamDetails()));
    const EventSpecificData& record = Progress().m_EventSpecificDataHandler.Of(*bout.event);
    return VersusRespect::OfTag(bout.event, Strength(squad), record.m_Winsteak, record.m_IsDeathSquad, boost);
}

void Win(const VersusBout& bout, int unboosted) {
    Progress().m_PvPStatsData.Win(bout.mode, bout.points);
    if (!bout.event) return Tell(bout, nullptr, bout.points, "PvP_1v1");
    EventSpecificData& record = Progress().m_EventSpecificDataHandler.Of(*bout.event);
    ++record.m_WinCount;
    record.IncrementWinsteak();
    record.m_RepectPoints += bout.points;
    ScoreInEvent(bout, unboosted);
}

}  // namespace

int VersusResult::PointsOfWin(const VersusBout& bout) { return Points(bout, Boost()); }

void VersusResult::Apply(bool won) {
    VersusBout& bout = VersusBout::Current();
    if (!bout.opponent || bout.isFought) return;
    bool isSponsored = bout.event && bout.event->IsSponsored();
    if (won) {
        GiveReward();
        bout.points = PointsOfWin(bout);  // before the streak grows
        Win(bout, Points(bout, 0));
        if (!isSponsored) PvPSeasons::Add(bout.points);
        GameParts::UpdateProgression(eItemCategory::MAX, 0, float(bout.points) * 0.0001f);
    } else {
        Lose(bout);
    }
    bout.isFought = true, bout.isWon = won;
    bout.fighters.clear();
    for (const auto& robot : bout.Squad()) bout.fighters.push_back(robot->Info());
    if (!isSponsored) PlayerData::Instance->SetPvpCooldowns();
    PlayerData::Instance->m_teamSystem->GetTeam(bout.mode)->ResetAllPlayerSelections();
}
