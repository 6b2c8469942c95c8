#include "app/GameManager.h"
#include "config/GameVariables.h"
#include "economy/PlayerWallet.h"
#include "economy/XpLevels.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/tutorial/TutorialManager.h"
#include "progression/tutorial/TutorialProgressionData.h"
#include "save/PlayerData.h"
#include "save/PlayerProgressionData.h"
#include "save/PlayerSaveData.h"

void GameManager::AddFreeInitialCharacterToPlayer() {
    if (!m_playerData->m_ownedCharacters.empty()) return;
    const TUTORIAL_DATA& tutorial = GameVariables::Instance().TutorialData;
    for (eCharacterNames robot : {tutorial.TutorialChar_2_1, tutorial.TutorialChar_2_2})
        m_playerData->AddedCharactersToOwnedList(robot, tutorial.Tutorial_CharRarity_2, 1);
    m_playerData->Initialiaze();
}

// An update of the game never takes a player's progress away: what he has done stays done, and the tutorial goes on
// where it stood.
void GameManager::ValidateFtueProgression() { m_updateResetFtue = false; }

// Back to the first day, when the player himself asks for it.
void GameManager::ResetProgressionForFtueUpdate() {
    m_fOverAllGameProgressionCount = 0;
    m_playerData->m_XpLevels->Initialize();
    m_progressionData->GetStoryModeData(-1)->ResetProgression_ForFtueReset();
    m_progressionData->m_tutorial->ResetAll();
    if (TutorialManager::Instance) TutorialManager::Instance->ReSetTutorial();
    m_playerData->Clear();
    m_playerData->m_wallet->Initialize();
    m_saveData->Save();
}
