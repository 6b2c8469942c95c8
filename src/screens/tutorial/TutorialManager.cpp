#include "screens/tutorial/TutorialManager.h"

#include "fight/match/Fight.h"
#include "hub/GameManager.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "player/TutorialProgressionData.h"
#include "progression/PlayerProgressionData.h"
#include "progression/tutorial/LessonEvents.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "screens/frame/UIManager.h"
#include "ui/events/FightSoundEvents.h"
#include "ui/events/PanelMenuNavigationEvents.h"

void TutorialManager::Created() {
    GiveUpTutorial();  // a restart of the game may have interrupted a tutorial
    PanelTutorialEvents::OnTutorialLeaveEvent.Add(this, &TutorialManager::LeaveLesson);
    LessonEvents::OnStartLesson.Add(this, &TutorialManager::StartMenuTutorial);
    PanelMenuNavigationEvents::OnScreenShownEvent.Add(this, &TutorialManager::TakeUpPutOff);
    LessonEvents::OnPrepareGuidedFight.Add(this, &TutorialManager::InitGameplayTutorial);
    LessonEvents::OnFightEntered.Add(this, &TutorialManager::EnterLessonsFight);
    OnStartGameplayTutorial.Add(this, &TutorialManager::StartGameplayTutorial);
    // After a victory, a guided fight counts as a tutorial until its result is shown.
    Fight::OnEnded.Add(this, [this](Fight& fight) {
        putOff_ = eTutorial::NONE;  // forgets the postponed tutorial, because after this fight it may be due again
        if (_tutorial == eTutorial::NONE) return;
        if (fight.hasPlayerWon) StartRoutine("CompleteGuidedFight", CompleteGuidedFight());
        else CallLater("GiveUp", 0, [this] { GiveUpTutorial(); });
    });
}

void TutorialManager::Destroyed() { OnTutorialControlButtonClick.Clear(); }

void TutorialManager::InitGameplayTutorial(eTutorial tutorial) {
    StopAllRoutines();
    if (tutorial == eTutorial::GAMEPLAY_1) {
        InitGamePlayTutorial_1();
        OnTutorialControlButtonClick.Clear();
        OnTutorialControlButtonClick.Add(this, &TutorialManager::GameControlPlay_1);
    } else if (tutorial == eTutorial::GAMEPLAY_2) {
        InitGamePlayTutorial_2();
        OnTutorialControlButtonClick.Clear();
        OnTutorialControlButtonClick.Add(this, &TutorialManager::GameControlPlay_2);
    } else if (tutorial == eTutorial::GAMEPLAY_3) {
        InitGameplayTutorial_3();
    } else {
        return;
    }
    _tutorialActive = true;
}

void TutorialManager::StartGameplayTutorial() {
    StopAllRoutines();
    if (_tutorial == eTutorial::GAMEPLAY_1) StartRoutine(DelayedGameplayTutorial_1());
    if (_tutorial == eTutorial::GAMEPLAY_2) StartRoutine(DelayedGameplayTutorial_2());
    if (_tutorial == eTutorial::GAMEPLAY_3) StartRoutine(DelayedGameplayTutorial_3());
}

Routine TutorialManager::CompleteGuidedFight() {
    do co_await NextFrame();
    while (UIManager::StateGame() == UIManager::GameState::ENDGAME);
    CompleteTutorial();
}

void TutorialManager::CompleteTutorial() {
    PlayerProgressionData::Instance->m_tutorial->SetTutorialComplete(_tutorial);
    PlayerProgressionData::Instance->m_tutorial->SetTakenUp(_tutorial);
    _tutorial = eTutorial::NONE;
    _tutorialActive = false;
}

void TutorialManager::GiveUpTutorial() {
    _tutorial = eTutorial::NONE;
    _tutorialActive = false;
}

Routine TutorialManager::DelayedTutorialText(std::vector<std::string> text, bool block, bool continueEnabled,
                                             eTutorialTextType TutorialNPCType) {
    _tutorialText = true;
    PanelTutorialEvents::OnTutorialContinueEvent(continueEnabled);
    PanelTutorialEvents::OnTutorialTextEvent(text, block, {this, [this] { _tutorialText = false; }});
    PanelTutorialEvents::OnTutorialTextTypeEvent(TutorialNPCType);
    while (_tutorialText) co_await NextFrame();
}

void TutorialManager::PlayLightAttackPrompt(const std::string& key, float delay) {
    FightSoundEvents::OnPlayVO(key, delay);
}

void TutorialManager::AddCharacterToTeam(eCharacterNames id, eRarity rarity, int slot) {
    auto robot = CharMasterCollection::Instance().GetCharacter(id, rarity, true);
    if (!robot) return;
    robot->InitCharacterDetailsForRankAndLevel(0, 0, 1);
    PlayerData::Instance->m_teamSystem->m_storyModeTeam.SetCharacterForSlot(robot, slot);
}
