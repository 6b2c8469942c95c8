#include <utility>

#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "hub/GameManager.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/TutorialProgressionData.h"
#include "progression/MapPosition.h"
#include "progression/tutorial/DueLessons.h"
#include "progression/tutorial/LessonEvents.h"
#include "robots/CharacterDetails.h"
#include "screens/frame/UIManager.h"
#include "screens/squad/PanelMenuSquadInfo.h"
#include "screens/squad/PanelPopupRepair.h"
#include "screens/tutorial/ShownScreen.h"
#include "screens/tutorial/TutorialManager.h"
#include "ui/PopupManager.h"

using Overlay = PanelTutorialEvents;

static PanelPopupRepair* RepairPopup() {
    auto* popup = dynamic_cast<PanelPopupRepair*>(PopupManager::Instance->ActivePopup());
    return popup && !popup->InTransition() ? popup : nullptr;
}

static Ref<PanelMenuSquadInfo> RobotScreen() {
    return ShownScreen<PanelMenuSquadInfo>(UIManager::Instance->_pnlMenuSquadInfo);
}

// The robot whose page the player is looking at, or null on any other page.
static Ptr<CharacterDetails> RobotLookedAt() {
    Ref<PanelMenuSquadInfo> squad = RobotScreen();
    return squad && squad->State() == eSquadInfoState::DETAILS ? squad->Details().Character() : Ptr<CharacterDetails>();
}

static void ShowRobot(const Ptr<CharacterDetails>& robot, bool isAway) {
    MapPosition::Current().isAway = isAway;
    PanelMenuSquadInfo::ShowSquad(robot);
    // Updates the page, which may still show the robot's damage in another game mode.
    if (RobotLookedAt() == robot) PanelMenuSquadInfoEvents::OnItemsRefreshEvent();
}

Routine TutorialManager::DelayedMenuTutorialRepair(eTutorial tutorial) {
    if (!DueLessons::FindHurtRobot(tutorial)) co_return;
    co_await BeginMenuTutorial(tutorial);
    Ptr<CharacterDetails> robot = DueLessons::FindHurtRobot(tutorial);
    if (!robot) co_return EndMenuTutorial(false);  // the robot was repaired meanwhile, for example at midnight
    const float hurt = robot->HealthFactor(eGameMode::STORY_MODE);
    Overlay::OnTutorialHeightEvent(TextAboveSquad, 130);
    bool revives = tutorial == eTutorial::REVIVE_1;
    PlayerInventory& inventory = *PlayerData::Instance->m_PlayerInventory;
    eHealKitType kit = revives ? eHealKitType::REVIVE_KIT_XXL : eHealKitType::HEAL_KIT_XXL;
    Thing thing(eItemCategory::HEAL_REVIVE_KIT, kit);
    if (inventory.Count(thing) < 1) LessonEvents::OnKitGiven(kit), inventory.Add(thing);
    Ptr<CharacterDetails> before = RobotLookedAt();
    const bool wasAway = MapPosition::Current().isAway;
    ShowRobot(robot, true);  // the tutorial is about the damage in the story, even after a fight in an event
    while (!RobotScreen()) co_await NextFrame();
    co_await UseKit(RobotScreen(), robot, hurt, kit);
    co_await Say(revives ? "k_TUT_REVIVE_1_2" : "k_TUT_HEAL_1_2");
    if (before) ShowRobot(before, wasAway);
    EndMenuTutorial();
}

// Waits until the robot is repaired, by any kit or by the nightly repair.
Routine TutorialManager::UseKit(Ref<PanelMenuSquadInfo> squad, Ptr<CharacterDetails> robot, float before,
                                eHealKitType kit) {
    Ref<SceneObject> button = squad->Details().RepairButton();
    auto isHurt = [&] { return robot->HealthFactor() <= before; };
    while (isHurt()) {
        Hint(kit == eHealKitType::REVIVE_KIT_XXL ? "k_TUT_REVIVE_1_1" : "k_TUT_HEAL_1_1");
        PointAt(*button, "Default");
        while (isHurt() && !RepairPopup()) {
            if (ConfirmPressed(*button)) squad->Details().OnButton_Repair();
            co_await NextFrame();
        }
        Release(*button);
        if (!isHurt()) break;
        Overlay::OnTutorialHideEvent(true, true, false);
        RepairPopup()->ChooseKit(kit);
        Overlay::OnChangePanelDepth(true);
        // If the player switches to the boosts, the hand points at the button that leads back.
        for (SceneObject* shown = nullptr; RepairPopup() && isHurt(); co_await NextFrame())
            if (SceneObject* next = RepairPopup()->NextStep(); std::exchange(shown, next) != next)
                Overlay::OnTutorialInputEvent("Default", next->transform.Position(), false);
        Overlay::OnTutorialInputEvent("", glm::vec3(0), false);
        Overlay::OnChangePanelDepth(false);
    }
    co_await Seconds(1);
    if (auto* popup = RepairPopup()) popup->ClosePopup(false);
    co_await WaitForPopups();
}
