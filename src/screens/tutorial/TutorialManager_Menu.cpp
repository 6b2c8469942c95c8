#include "app/GameManager.h"
#include "progression/tutorial/TutorialManager.h"
#include "save/PlayerSaveData.h"
#include "ui/MainButton.h"
#include "ui/PopupManager.h"
#include "ui/UIManager.h"

// What all lessons of the menu have in common: their beginning, their end, and how they point at things.

using Overlay = PanelTutorialEvents;

void TutorialManager::StartMenuTutorial(eTutorial tutorial) {
    StopAllRoutines();
    if (tutorial == eTutorial::LOOT_1) StartRoutine(DelayedMenuTutorialLoot_1());
    if (tutorial == eTutorial::UPGRADE_1) StartRoutine(DelayedMenuTutorialUpgrade_1());
    if (tutorial == eTutorial::HEAL_1 || tutorial == eTutorial::REVIVE_1)
        StartRoutine(DelayedMenuTutorialRepair(tutorial));
}

// From here on the player can touch only what the lesson gives him.
Routine TutorialManager::BeginMenuTutorial(eTutorial tutorial) {
    _tutorialActive = true;
    _tutorialEnd = false;
    _tutorial = tutorial;
    Overlay::OnTutorialEnableEvent(true, false, false);
    Overlay::OnTutorialHideEvent(true, false, true);
    Overlay::OnTutorialBlockEvent(true);
    while (!UIManager::IntroComplete) co_await NextFrame();
    co_await WaitForPopups();
    co_await Seconds(0.5f);
}

void TutorialManager::EndMenuTutorial() {
    Overlay::OnTutorialBlockEvent(false);
    Overlay::OnTutorialHideEvent(true, false, false);
    Overlay::OnTutorialEnableEvent(false, false, false);
    CompleteTutorial();
    GameManager::Instance->MySaveData().Save(false, false, false);
}

Routine TutorialManager::WaitForPopups() {
    while (PopupManager::Instance && PopupManager::Instance->PopupActive()) co_await NextFrame();
}

Routine TutorialManager::Say(const char* key) {
    Overlay::OnTutorialHideEvent(false, false, false);
    std::vector<std::string> text{key};
    co_await DelayedTutorialText(text, true, true, eTutorialTextType::HOST1_SERIOUS);
}

void TutorialManager::Hint(const char* key) {
    Overlay::OnTutorialHideEvent(false, false, false);
    Overlay::OnTutorialContinueEvent(false);
    Overlay::OnTutorialTextEvent({key}, true, {});
    Overlay::OnTutorialTextTypeEvent(eTutorialTextType::HOST1_SERIOUS);
}

bool TutorialManager::ConfirmPressed() { return MainButton::GoOnPressed(); }

void TutorialManager::PointAt(SceneObject& target, const char* anim) {
    Overlay::OnTutorialWidgetEvent(&target, true, false);
    Overlay::OnTutorialInputEvent(anim, target.transform.Position(), false);
}

void TutorialManager::Release(SceneObject& target) {
    Overlay::OnTutorialInputEvent("", glm::vec3(0), false);
    Overlay::OnTutorialWidgetEvent(&target, false, false);
}
