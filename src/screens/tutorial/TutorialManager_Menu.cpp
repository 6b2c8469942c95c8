#include "config/Localization.h"
#include "core/GachaTypes.h"
#include "core/ItemCategory.h"
#include "engine/scene/Time.h"
#include "hub/GameManager.h"
#include "player/PlayerData.h"
#include "player/QuestCallbackManager.h"
#include "player/TutorialProgressionData.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/TimedGachaManager.h"
#include "progression/PlayerProgressionData.h"
#include "progression/tutorial/DueLessons.h"
#include "progression/tutorial/LessonEvents.h"
#include "progression/tutorial/LessonOrder.h"
#include "save/PlayerSaveData.h"
#include "screens/frame/MainButton.h"
#include "screens/frame/UIManager.h"
#include "screens/loot/PanelMenuLootEvents.h"
#include "screens/squad/PanelMenuSquadInfo.h"
#include "screens/squad/PanelMenuSquadInfoSelect.h"
#include "screens/tutorial/TutorialManager.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/PanelTooltipEvents.h"
#include "ui/events/ScreenOrder.h"

using Overlay = PanelTutorialEvents;

static bool IsAtHomeOrOn(eTutorial lesson) {
    using enum UIManager::MenuState;
    const bool isOfStory = lesson == eTutorial::STORY_1 || lesson == eTutorial::STORY_2 || lesson == eTutorial::STORY_3;
    return UIManager::StateMenu() == HOME || UIManager::StateMenu() == (isOfStory ? STORY : SQUAD);
}

// True if the lesson must wait until the player opens its page. Some urgent lessons open it themselves.
bool TutorialManager::LeadsAway(eTutorial lesson) const {
    using enum UIManager::MenuState;
    const bool isAsked = PlayerProgressionData::Instance->m_tutorial->HasLeft(lesson) || lesson == eTutorial::TEAM_1;
    if (isAsked || lesson == eTutorial::LOOT_1 || IsAtHomeOrOn(lesson)) return false;
    const UIManager::MenuState page = UIManager::StateMenu();
    // The lesson about upgrades only interrupts the story, because the next fight there is too hard without them.
    if (lesson == eTutorial::UPGRADE_1) return page != STORY;
    const bool isRepair = lesson == eTutorial::HEAL_1 || lesson == eTutorial::REVIVE_1;
    const bool hasFought = page == STORY || page == ALLIANCE || page == VERSUS || page == EVENTS;
    return !isRepair || !hasFought || lesson == putOff_ || PopupManager::Instance->PopupActive();
}

void TutorialManager::TakeUpPutOff() {
    if (putOff_ == eTutorial::NONE || Active() || !IsAtHomeOrOn(putOff_)) return;
    const eTutorial lesson = std::exchange(putOff_, eTutorial::NONE);
    if (!TutorialProgressionData::HasLearnt(lesson)) StartMenuTutorial(lesson);
}

void TutorialManager::StartMenuTutorial(eTutorial tutorial) {
    StopAllRoutines();
    if (LeadsAway(tutorial)) return void(putOff_ = tutorial);
    if (tutorial == eTutorial::LOOT_1) StartRoutine(DelayedMenuTutorialLoot_1());
    if (tutorial == eTutorial::STORY_1 || tutorial == eTutorial::STORY_2 || tutorial == eTutorial::STORY_3)
        StartRoutine(DelayedMenuTutorialStory(tutorial));
    if (tutorial == eTutorial::TEAM_1) StartRoutine(DelayedMenuTutorialTeam_1());
    if (tutorial == eTutorial::UPGRADE_1) StartRoutine(DelayedMenuTutorialUpgrade_1());
    if (tutorial == eTutorial::HEAL_1 || tutorial == eTutorial::REVIVE_1)
        StartRoutine(DelayedMenuTutorialRepair(tutorial));
}

// From now on the player can only touch what the tutorial allows.
Routine TutorialManager::BeginMenuTutorial(eTutorial tutorial) {
    _tutorialActive = true;
    _tutorial = tutorial;
    isWaiting_ = true;
    PanelTooltipEvents::Leave();
    Overlay::OnTutorialEnableEvent(true, false, false);
    Overlay::OnTutorialHideEvent(true, false, true);
    Overlay::OnTutorialBlockEvent(true);
    while (!UIManager::IntroComplete) co_await NextFrame();
    co_await WaitForTurn();
    if (LeadsAway(tutorial)) {  // popups have led the player to another screen, so the tutorial is postponed
        StopAllRoutines();
        EndMenuTutorial(false);
        putOff_ = tutorial;
        co_await NextFrame();  // the routine ends here, because it was stopped above
    }
    isWaiting_ = false;
    LessonEvents::OnLessonBegins(tutorial);
    // Opens the tutorial's layer again, because the end of the previous tutorial may just have closed it.
    Overlay::OnTutorialEnableEvent(true, false, false);
    Overlay::OnTutorialBlockEvent(true);
}

// Gives the player the first robots if they are missing, because nobody can play without them. For the player's goals,
// this counts as opening their loot cases.
static void OpenFirstCases() {
    const auto& robots = PlayerData::Instance->m_ownedCharacters;
    const std::size_t before = robots.size();
    LessonOrder::GiveFirstRobots();
    for (std::size_t i = before; i < robots.size(); ++i) {
        QuestCallbackManager::Instance().m_OnUseItem(eItemCategory::GACHA, 1);
        QuestCallbackManager::Instance().m_OnGachaOpen({i == 0 ? GachaType::FTUE1 : GachaType::FTUE2});
    }
}

void TutorialManager::LeaveLesson() {
    // While a tutorial waits for popups to close, it isn't visible, so the player can't have meant to leave it.
    if (!IsInMenuLesson() || isWaiting_) return;
    StopAllRoutines();
    if (pointed_) Release(*pointed_);
    PanelMenuLootEvents::OnLootSelectEvent.RemoveAll(this);
    if (auto* squad = dynamic_cast<PanelMenuSquadInfo*>(UIManager::Instance->_pnlMenuSquadInfo.Get()))
        squad->Select().HighlightSelectObjects(false);
    Overlay::OnTutorialInputEvent("", glm::vec3(0), false);
    Overlay::OnChangePanelDepth(false);
    eTutorial left = _tutorial;
    TutorialProgressionData& steps = *PlayerProgressionData::Instance->m_tutorial;
    // Whether the player has learnt everything, and only the host's last words were missing.
    const bool isDone = steps.GetTutorialComplete(left) && !steps.HasLeft(left);
    EndMenuTutorial();
    if (!isDone) steps.SetLeft(left);
    OpenFirstCases();
    if (left == eTutorial::LOOT_1 && UIManager::StateMenu() == UIManager::MenuState::LOOT)
        // Leaves the page of the loot cases, because the tutorial's case is gone.
        UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
    RewardAnalyser::DisplayCachedRewards(eGameMode::MAX, {});
    bool goesOnInFight = left == eTutorial::STORY_1 || left == eTutorial::STORY_2;
    if (!isDone && !goesOnInFight && DueLessons::CanTakeUp(left))
        PanelNotificationTextEvents::AttemptShowText(Localize("k_LESSON_LEFT"), 3);
}

void TutorialManager::EndMenuTutorial(bool isLearnt) {
    LessonEvents::OnLessonEnds(_tutorial);
    Overlay::OnTutorialBlockEvent(false);
    Overlay::OnTutorialHideEvent(true, false, false);
    if (isLearnt) CompleteTutorial();
    else GiveUpTutorial();
    Overlay::OnTutorialEnableEvent(false, false, false);
    PanelTutorialProgressEvents::OnProgressEnableEvent(false, false);
    TimedGachaManager::UpdateTimeGacha();  // free loot cases may have waited for the tutorial
    PlayerSaveData::Instance->Save();
}

// Waits until nothing has stood in the way of the tutorial for 0.3 seconds, because one popup often leads to the next.
Routine TutorialManager::WaitForTurn() {
    constexpr double Pause = 0.3;
    for (double since = Time::Unscaled(); Time::Unscaled() - since < Pause; co_await NextFrame())
        if (!MayShow(eLayer::LESSON)) since = Time::Unscaled();
}

Routine TutorialManager::WaitForPopups() {
    while (PopupManager::Instance && PopupManager::Instance->PopupActive()) co_await NextFrame();
}

// The host looks serious when the player gets the first robots or upgrades them.
eTutorialTextType TutorialManager::HostsFace() {
    const bool isSerious = _tutorial == eTutorial::LOOT_1 || _tutorial == eTutorial::UPGRADE_1;
    return isSerious ? eTutorialTextType::HOST1_SERIOUS : eTutorialTextType::HOST1_TALKING;
}

Routine TutorialManager::Say(const char* key) {
    Overlay::OnTutorialHideEvent(false, false, false);
    std::vector<std::string> text{key};
    co_await DelayedTutorialText(text, true, true, HostsFace());
}

void TutorialManager::Hint(const char* key) {
    Overlay::OnTutorialHideEvent(false, false, false);
    Overlay::OnTutorialContinueEvent(false);
    Overlay::OnTutorialTextEvent({key}, true, {});
    Overlay::OnTutorialTextTypeEvent(HostsFace());
}

bool TutorialManager::ConfirmPressed(SceneObject& pointedAt) {
    return MainButton::GoOnPressed() && MainButton::IsReachable(pointedAt);
}

void TutorialManager::PointAt(SceneObject& target, const char* anim) {
    pointed_ = &target;
    Overlay::OnTutorialWidgetEvent(&target, true, false);
    Overlay::OnTutorialInputEvent(anim, target.transform.Position(), false);
}

void TutorialManager::Release(SceneObject& target) {
    pointed_ = nullptr;
    Overlay::OnTutorialInputEvent("", glm::vec3(0), false);
    Overlay::OnTutorialWidgetEvent(&target, false, false);
}
