#include "progression/CoopProgressionData.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "config/Localization.h"
#include "online/records/QV_League.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeProgressionData.h"
#include "progression/MapPosition.h"
#include "progression/events/CooperativeTargets.h"
#include "progression/events/EventData.h"
#include "robots/CharacterDetails.h"
#include "ui/events/PanelNotificationEvents.h"

void CoopProgressionData::Load(std::string_view data) {
    PvEProgressionData::Load(data);
    SetSharedHealth();
}

void CoopProgressionData::EnterDifficulty(int difficulty) {
    PvEProgressionData::EnterDifficulty(difficulty);
    SetSharedHealth();
    _eventData.coopTargets->Refresh();
}

const CooperativeTarget* CoopProgressionData::SharedOpponentHere() const {
    return _eventData.coopTargets->GetTargetByFightIndex(m_currentNodeIndex);
}

// Gives each shared opponent a multiple of the health that such a robot usually has.
void CoopProgressionData::SetSharedHealth() {
    for (const CooperativeTarget& target : _eventData.coopTargets->Targets()) {
        const EpisodeNode* node = _eventData.m_episodeData->GetNode(0, target.fightIndex);
        auto opponent = node ? node->GetOpponent(0, 0) : nullptr;
        if (!opponent) continue;
        OpponentData usual = *opponent;
        usual.m_overrideType = eOpponentOverride::NONE;
        usual.m_characterDetails.Reset();
        usual.InitDetails();
        opponent->m_overridenHealth = float(std::round(usual.m_health * target.Limit() / 100)) /
                                      CharacterDetails::StatFactor(usual.m_scaledStatMultiplier);
        opponent->m_overrideType = eOpponentOverride::HEALTH;
        opponent->InitDetails();
    }
    UpdateSharedHealth();
}

void CoopProgressionData::UpdateSharedHealth() {
    for (const CooperativeTarget& target : _eventData.coopTargets->Targets()) {
        const EpisodeNode* node = _eventData.m_episodeData->GetNode(0, target.fightIndex);
        if (node && node->HasFight())
            SetOpponentHealthAfterFight(0, target.fightIndex, 0, 0,
                                        float(node->GetOpponent(0, 0)->m_health) * target.HealthLeft());
    }
}

void CoopProgressionData::FollowOthers() {
    if (!_eventData.coopTargets->IsKnown()) return;
    if (std::string gone = PassBeatenOpponent(); !gone.empty()) TellOfBeatenOpponent(gone);
}

// The service may count fewer wins than this game. Then the player goes back to the opponent that the service still
// counts as standing.
std::string CoopProgressionData::PassBeatenOpponent() {
    const int told = std::exchange(_eventData.coopTargets->toldAt, -1);
    if (!IsUnderWay()) return "";
    const CooperativeTarget* standing = _eventData.coopTargets->CurrentTarget();
    if (standing && m_currentNodeIndex > standing->fightIndex) GoBackTo(standing->fightIndex);
    const CooperativeTarget* here = SharedOpponentHere();
    if (!here || !here->IsAchieved()) return "";
    const bool isNews = here->yourScore <= 0 && here->fightIndex != told;
    PayNothing();
    const Reward& lying = GetCurrentNode()->m_nodeReward;
    Give(lying);
    Tell(lying, Localize("k_Coop_Node_Rewards"), "k_UI_NODE_REWARD_INFO");
    PassNode();
    return isNews ? _eventData.coopTargets->NameOf(*here) : "";
}

// Tells the player that other players have beaten an opponent, unless the player has moved on meanwhile.
void CoopProgressionData::TellOfBeatenOpponent(const std::string& name) const {
    auto isNews = [league = _eventData.LeagueID(), place = m_currentNodeIndex] {
        const Ptr<EventData>& played = MapPosition::Current().m_PvEEvent;
        return played && played->LeagueID() == league && played->m_PvEMode &&
               played->m_PvEMode->m_currentNodeIndex == place;
    };
    PanelNotificationEvents::AddMessage("CoopEvent", Localize("k_COOP_TARGET_GONE", name, _eventData.league->name), 4,
                                        0, isNews);
}

void CoopProgressionData::GoBackTo(int node) {
    DifficultyProgressionData& map = *GetDifficultyData();
    for (int i = node; i < map.NodesCount(); ++i) map.GetNode(i)->m_status = eStatus::LOCKED;
    map.GetNode(m_currentNodeIndex = node)->m_status = eStatus::UNLOCKED;
}

double CoopProgressionData::Damage(bool isWon) {
    double full = double(GetCurrentNode()->GetOpponent(0, 0)->m_health),
           met = double(MapPosition::Current().opponentHealth),
           left = isWon ? 0 : GetOpponentHealth(m_currentNodeIndex, 0, 0);
    return std::ceil(std::max(0.0, met - left) / full * SharedOpponentHere()->Limit());
}

// A fight against a shared opponent gives as many points as damage, at least one. Other fights give the usual points.
double CoopProgressionData::PointsOfFight(bool isWon) {
    return SharedOpponentHere() ? std::max(1.0, Damage(isWon)) : PvEProgressionData::PointsOfFight(isWon);
}

bool CoopProgressionData::FinishNode() {
    if (SharedOpponentHere()) _eventData.coopTargets->UpdateScore(m_currentNodeIndex, std::max(1.0, Damage(true)));
    bool goesOn = PvEProgressionData::FinishNode();
    _eventData.coopTargets->Refresh();
    return goesOn;
}

void CoopProgressionData::ResetWinStreak() {
    PvEProgressionData::ResetWinStreak();
    if (!SharedOpponentHere()) return;
    if (const double damage = Damage(false); damage > 0)
        _eventData.coopTargets->UpdateScore(m_currentNodeIndex, damage);
    _eventData.coopTargets->Refresh();
    OnLostTogether();
}
