#include "alliance/AllianceSeason.h"
#include "app/GameManager.h"
#include "characters/CharacterDetails.h"
#include "characters/GameParts.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/fighter/AnimationController.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/match/ZELTLevelManager.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"
#include "online/chat/QV_ChatHandler.h"
#include "online/clan/QV_AsyncClanActivities.h"
#include "online/service/QV_AsyncNotices.h"
#include "online/service/QV_SignedIn.h"
#include "progression/MapEvents.h"
#include "progression/MapPosition.h"
#include "progression/MapProgress.h"
#include "progression/quests/AchivementManager.h"
#include "progression/quests/QuestCallbackManager.h"
#include "progression/quests/QuestSystemManager.h"
#include "progression/tutorial/TutorialProgressionData.h"
#include "progression/versus/VersusResult.h"
#include "save/PlayerProgressionData.h"
#include "save/PlayerSaveData.h"

// What the end of a fight means for the mode that it belongs to.

namespace {

// The first guided fights are not complete yet: leaving one changes nothing.
bool IsLearning() {
    const PlayerProgressionData* progress = PlayerProgressionData::Instance;
    return progress && !(progress->m_tutorial->GetTutorialComplete(eTutorial::GAMEPLAY_2) &&
                         progress->m_tutorial->GetTutorialComplete(eTutorial::GAMEPLAY_3));
}

const CharacterDetails* ActiveRobot(ZELTTagTeam* team) {
    ZELTTagPlayer* robot = team ? team->GetActiveTagPlayer() : nullptr;
    return robot ? robot->m_charDetail.Get() : nullptr;
}

void TellQuestsOfWin(const FightSetup& fight) {
    ZELTTagManager& teams = Fight::Current().teams;
    const CharacterDetails* mine = ActiveRobot(teams.PlayerTagTeam());
    const CharacterDetails* theirs = ActiveRobot(teams.OpponentTagTeam());
    if (!mine || !theirs) return;
    QuestCallbackManager& quests = GameParts::Quests();
    quests.m_OnP1WinAgainst(theirs->m_eNames, theirs->m_characterRarity, theirs->m_characterColors, fight.mode,
                            theirs->m_ShowType);
    quests.m_OnP1Win(mine->m_eNames, mine->m_characterRarity, mine->m_characterColors, fight.mode, fight.fightType,
                     mine->m_ShowType, fight.matchType);
}

}  // namespace

void ZELTLevelManager::OnGameEnd(AnimationController* winner, AnimationController*, bool bFromPauseMenu) {
    // A fight given up goes on until the menu is loaded: what happens there counts no more.
    if (std::exchange(bGameEndFired, true)) return;
    if (bFromPauseMenu) ResumePollingNotifications();
    bForceServerSave = false;
    bool won = winner && winner->playerNum == 1;
    Fight::Current().m_fightTime = float(Time::Unscaled()) - Fight::Current().m_fightTime;
    bool isLeft = Fight::Current().stage == Fight::Stage::Left;
    if (isLeft && IsLearning()) return;
    if (PlayerProgressionData* progress = PlayerProgressionData::Instance)
        progress->m_unFinishedFightData->ResetSquad();
    FightSetup fight = Fight::Current().setup;
    if (won) TellQuestsOfWin(fight);
    if (fight.mode != eGameMode::NONE) EndMapFight(won);
    if (fight.mode == eGameMode::PVP_EVENT) {
        VersusResult::Apply(won);
        bForceServerSave = true;
    }
    if (GameManager* game = GameManager::Instance.Get()) {
        game->AchivementManager().ReportProgressAtGameEnd();
        game->QuestManager().OnFightEnd();
    }
    if (PlayerSaveData* save = PlayerSaveData::Instance) save->Save(bForceServerSave, bForceServerSave, false);
    MapEvents::OnFightSettled({.won = won, .quit = isLeft});
}

// On a map, whatever the mode. First what the fight has left of both teams, which belongs to its own node, then the way
// on, with what it pays. All of it goes into one save.
void ZELTLevelManager::EndMapFight(bool won) {
    MapProgress* progress = MapPosition::Progress();
    if (!progress) return;
    currentNodeIndex = progress->m_currentNodeIndex;
    currentDiffIndex = progress->m_currentDifficultyIndex;
    SavePlayerHealth(won);
    SaveOpponentHealth(false);
    if (won) AllianceSeason::OnMapFightWon(progress->FinishNode(false));
    else progress->ResetWinStreak();
    progress->SaveProgress();
    bForceServerSave = won;
}

void ZELTLevelManager::ResumePollingNotifications() {
    QV_ChatHandler::EnableAll(true);
    if (!QV_SignedIn::IsInitialized()) return;
    QV_AsyncNotices::Instance->StartPollingNotifications(120, "");
    QV_AsyncClanActivities::Instance->ResumeClanActivityPolling();
}
