#include "config/Localization.h"
#include "fight/menu/MenuManagerEvents.h"
#include "player/PlayerInventory.h"
#include "player/items/SeasonPass.h"
#include "progression/quests/QuestSystemManager.h"
#include "progression/tutorial/DueLessons.h"
#include "progression/tutorial/LessonEvents.h"
#include "screens/frame/UIManager.h"
#include "screens/menu/TabBar.h"
#include "screens/objectives/PanelMenuObjectivesAchievements.h"
#include "screens/objectives/PanelMenuObjectivesQuest.h"
#include "screens/objectives/PanelMenuObjectivesSeason.h"
#include "ui/PanelBase.h"
#include "ui/events/MenuEvents.h"
#include "ui/events/PanelMenuObjectivesEvents.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"
#include "ui/events/ScreenBackEvents.h"
#include "ui/events/TutorialEvents.h"
#include "ui/widgets/NewsBadge.h"

// The objectives screen: what the player can do next and what it brings.
class PanelMenuObjectives : public PanelBase, public PanelMenuObjectivesEvents {
public:
    eObjectivesState State() const { return _state; }
    void ShowTabs();
    void SetState(eObjectivesState state);
    void ChangeState(eObjectivesState newState, bool instant);
    HANDLER(OnButton_Lesson);  // begins a tutorial that the player has broken off

private:
    WIDGET(PanelMenuObjectivesSeason, panelSeason);
    WIDGET(PanelMenuObjectivesQuest, panelQuest);
    WIDGET(PanelMenuObjectivesAchievements, panelAchievements);
    WIDGET(SceneObject, buttonLesson);
    WIDGET(UILabel, labelLesson);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void CompleteEnablePanel() override { OnObjectivesRefresh(); }
    void PrepareDisablePanel(bool instant) override;
    void RegisterListeners() override;
    void UnRegisterListeners() override;

    PanelBase* PageOf(eObjectivesState state) const;
    void ShowPage(bool instant);
    void OnObjectivesBack();
    void OnObjectivesRefresh();
    Routine DelayedShowLesson();

    eObjectivesState _state = eObjectivesState::SEASON;
    TabBar tabs;
};

LAYOUT_CLASS(PanelMenuObjectives);

Event<eObjectivesState> PanelMenuObjectivesEvents::OnObjectivesAttemptChangeStateEvent;
Event<> PanelMenuObjectivesEvents::OnObjectivesRefreshEvent, PanelMenuObjectivesEvents::OnQuestRefreshEvent;

void PanelMenuObjectives::InitializePanel() {
    panelSeason->Initialize(false);
    panelQuest->Initialize(false);
    panelAchievements->Initialize(false);
    ScreenBackEvents::OnObjectivesBackEvent.Add(this, &PanelMenuObjectives::OnObjectivesBack);
    OnObjectivesAttemptChangeStateEvent.Add(this, [this](eObjectivesState state) {
        SetState(state);
        if (IsShown()) ShowTabs();
    });
}

PanelBase* PanelMenuObjectives::PageOf(eObjectivesState state) const {
    if (state == eObjectivesState::SEASON) return panelSeason.Get();
    if (state == eObjectivesState::QUEST) return panelQuest.Get();
    return state == eObjectivesState::ACHIEVEMENTS ? panelAchievements.Get() : nullptr;
}

// While the screen is still opening, the page changes without an animation.
void PanelMenuObjectives::SetState(eObjectivesState state) {
    if (!PageOf(state)) return;
    if (IsShown()) ChangeState(state, !Active());
    else _state = state;
}

void PanelMenuObjectives::ShowPage(bool instant) {
    MenuManagerEvents::OnCameraTransitionEvent(eMenuView::DEFAULT);
    PageOf(_state)->Enable(instant);
    MenuEvents::OnPageShown("OBJECTIVES", NameOf(_state));
}

void PanelMenuObjectives::ChangeState(eObjectivesState newState, bool instant) {
    if (newState == _state) return;
    PageOf(_state)->Disable(instant);
    _state = newState;
    ShowPage(instant);
}

void PanelMenuObjectives::PrepareEnablePanel(bool instant) {
    ShowPage(instant);
    RestartRoutine("DelayedShowLesson", DelayedShowLesson());
    UIManager::OnMenuSubstateChangeEvent(1);
    tabs.Hide();
    ShowTabs();
}

Routine PanelMenuObjectives::DelayedShowLesson() {
    for (;; co_await RealSeconds(0.5f)) {
        eTutorial lesson = DueLessons::ToTakeUp();
        buttonLesson->SetActive(lesson != eTutorial::NONE);
        if (lesson != eTutorial::NONE) labelLesson->SetText(Localize("k_LESSON_" + std::string(NameOf(lesson))));
    }
}

void PanelMenuObjectives::ShowTabs() {
    PanelMenuSubNavigationEvents::OnSubNavigationNavEvent(
        Number(_state), {Localize("k_SEASON_TITLE"), Localize("k_MODE_QUEST"), Localize("k_ACHIVEMENTS")},
        [this](int page) {
            SetState(eObjectivesState(page));
            return true;
        });
    OnObjectivesRefresh();
}

void PanelMenuObjectives::OnObjectivesRefresh() {
    const QuestSystemManager& quests = *QuestSystemManager::Instance;
    auto& count = PanelMenuSubNavigationEvents::OnRefreshSubNavigationBadgeCount;
    const bool hasPass = SeasonPass::IsOwned();
    count(Number(eObjectivesState::SEASON),
          NewsBadge::Of(quests.GetRewardCount(hasPass), quests.GetSeasonQuestBadgeCount(hasPass)));
    count(Number(eObjectivesState::QUEST), NewsBadge::Of(0, quests.GetNewQuestCount()));
}

void PanelMenuObjectives::RegisterListeners() {
    OnObjectivesRefreshEvent.Add(this, &PanelMenuObjectives::OnObjectivesRefresh);
    OnQuestRefreshEvent.Add(this, &PanelMenuObjectives::OnObjectivesRefresh);
    PlayerInventory::OnSeasonPassChangedEvent.Add(this, [this](bool, bool) { OnObjectivesRefresh(); });
}
void PanelMenuObjectives::UnRegisterListeners() {
    OnObjectivesRefreshEvent.RemoveAll(this);
    OnQuestRefreshEvent.RemoveAll(this);
    PlayerInventory::OnSeasonPassChangedEvent.RemoveAll(this);
}

void PanelMenuObjectives::PrepareDisablePanel(bool instant) {
    if (!Init()) return;
    StopRoutine("DelayedShowLesson");
    PageOf(_state)->Disable(instant);
    PanelMenuSubNavigationEvents::HideTabs();
    tabs.Show();
}

void PanelMenuObjectives::OnObjectivesBack() {
    if (!PageOf(_state)->InTransition()) UIManager::OnMenuUITransitionEvent(UIManager::StateMenuBack());
}

void PanelMenuObjectives::OnButton_Lesson() {
    eTutorial lesson = DueLessons::ToTakeUp();
    if (lesson != eTutorial::NONE) LessonEvents::OnStartLesson(lesson);
}
