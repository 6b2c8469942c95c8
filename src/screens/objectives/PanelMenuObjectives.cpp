#include "screens/objectives/PanelMenuObjectives.h"

#include "config/Localization.h"
#include "fight/menu/MenuManagerEvents.h"
#include "progression/tutorial/TutorialManager.h"
#include "screens/events/ScreenBackEvents.h"
#include "screens/objectives/PanelMenuObjectivesAchievements.h"
#include "ui/UIManager.h"

LAYOUT_CLASS(PanelMenuObjectives);

Event<eObjectivesState> PanelMenuObjectivesEvents::OnObjectivesAttemptChangeStateEvent;
Event<> PanelMenuObjectivesEvents::OnObjectivesRefreshEvent, PanelMenuObjectivesEvents::OnQuestRefreshEvent;

void PanelMenuObjectives::InitializePanel() {
    panelAchievements->Initialize(false);
    ScreenBackEvents::OnObjectivesBackEvent.Add(this, &PanelMenuObjectives::OnObjectivesBack);
    OnObjectivesAttemptChangeStateEvent.Add(this, &PanelMenuObjectives::SetState);
}

PanelBase* PanelMenuObjectives::PageOf(eObjectivesState state) const {
    return state == eObjectivesState::ACHIEVEMENTS ? panelAchievements.Get() : nullptr;
}

void PanelMenuObjectives::SetState(eObjectivesState state) {
    if (!PageOf(state)) return;
    if (Active()) ChangeState(state, false);
    else _state = state;
}

void PanelMenuObjectives::ChangeState(eObjectivesState newState, bool instant) {
    if (newState == _state) return;
    PageOf(_state)->Disable(instant);
    _state = newState;
    PageOf(_state)->Enable(instant);
}

void PanelMenuObjectives::PrepareEnablePanel(bool instant) {
    PageOf(_state)->Enable(instant);
    eTutorial lesson = TutorialManager::LessonToTakeUp();
    buttonLesson->SetActive(lesson != eTutorial::NONE);
    labelLesson->SetText(Localize("k_LESSON_" + std::string(NameOf(lesson))));
    UIManager::OnMenuSubstateChangeEvent(1);
    MenuManagerEvents::OnCameraTransitionEvent(eMenuView::DEFAULT);
    if (UIManager::Instance) UIManager::Instance->ToggleNavigation(false, instant);
}

void PanelMenuObjectives::PrepareDisablePanel(bool instant) {
    PageOf(_state)->Disable(instant);
    if (UIManager::Instance && Init()) UIManager::Instance->ToggleNavigation(true, instant);
}

void PanelMenuObjectives::OnObjectivesBack() {
    if (!PageOf(_state)->InTransition()) UIManager::OnMenuUITransitionEvent(UIManager::StateMenuPrev());
}

void PanelMenuObjectives::OnButton_Lesson() {
    eTutorial lesson = TutorialManager::LessonToTakeUp();
    if (!InTransition() && lesson != eTutorial::NONE) TutorialManager::Instance->StartMenuTutorial(lesson);
}
