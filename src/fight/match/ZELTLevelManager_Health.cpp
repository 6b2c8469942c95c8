#include "characters/CharacterDetails.h"
#include "characters/TeamSystem.h"
#include "engine/base/Log.h"
#include "fight/FightTypes.h"
#include "fight/events/TutorialEvents.h"
#include "fight/fighter/GuidedFight.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/match/InitBaseGame.h"
#include "fight/match/ZELTLevelManager.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"
#include "progression/FightInfo.h"
#include "progression/MapPosition.h"
#include "progression/MapProgress.h"
#include "save/PlayerData.h"
#include "save/PlayerProgressionData.h"

// Damage outlasts a fight: what a robot has left goes into its definition and from there into the next fight.

namespace {

bool IsGuided() {
    return TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_2 || TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_3;
}

void StoreHealth(CharacterDetails& robot, float factor) {
    robot.m_CurrentHealthFactor = factor;
    robot.SetCurrentHealth(factor * robot.m_Health);
}

}  // namespace

void ZELTLevelManager::SavePlayerHealth(bool bPlayerWon) {
    FightSetup fight = Fight::Current().setup;
    if (!fight.isFightNode || fight.fightType == eFightType::FIGHT_SURPRISE || IsGuided() ||
        Fight::Current().rounds.IsBestOfNRoundMatch())
        return;
    ZELTTagManager& teams = Fight::Current().teams;
    if (teams.GetPlayerTeamSize() <= 0) {
        Log::Error("Fight", "Unable to save Save PlayerHealth {}", teams.GetPlayerTeamSize());
        return;
    }
    Team* squad = PlayerData::Instance ? PlayerData::Instance->m_teamSystem->GetTeam(fight.mode) : nullptr;
    Fight::Stage stage = Fight::Current().stage;
    bool isOver = stage == Fight::Stage::Decided || stage == Fight::Stage::Left;
    bool isRepaired = isOver && GuidedFight::IsBeginner();
    for (auto& robot : teams.PlayerTagTeam()->PlayerList()) {
        float factor = robot->HealthMgr()->FactorHealth();
        // No robot of a won story fight stays knocked out; between two rounds one does.
        if (fight.mode == eGameMode::STORY_MODE && bPlayerWon && stage == Fight::Stage::Decided && factor <= 0)
            factor = 0.1f;
        if (!bPlayerWon && robot->index == teams.GetActivePlayerIndex()) factor = 0;
        StoreHealth(*robot->m_charDetail, isRepaired ? 1 : factor);
        if (squad) squad->KeepHealth(*robot->m_charDetail);
    }
}

void ZELTLevelManager::SaveOpponentHealth(bool) {
    FightSetup fight = Fight::Current().setup;
    if (!fight.isFightNode) return;
    ZELTTagManager& teams = Fight::Current().teams;
    if (teams.GetOpponentTeamSize() <= 0) {
        Log::Error("Fight", "Unable to save SaveOpponentHealth {}", teams.GetOpponentTeamSize());
        return;
    }
    MapProgress* progress = MapPosition::Progress();
    for (auto& robot : teams.OpponentTagTeam()->PlayerList()) {
        StoreHealth(*robot->m_charDetail, robot->HealthMgr()->FactorHealth());
        if (progress)
            progress->SetOpponentHealthAfterFight(currentDiffIndex, currentNodeIndex, MapPosition::FightIndex(),
                                                  robot->index, robot->m_charDetail->CurrentHealth());
    }
}
