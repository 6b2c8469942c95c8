#include <algorithm>

#include "core/ItemCategory.h"
#include "hub/GameManager.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerTeamSystem.h"
#include "player/items/PlayerWallet.h"
#include "player/items/UpgradeMaterials.h"
#include "progression/tutorial/LessonEvents.h"
#include "robots/CharacterDetails.h"
#include "screens/frame/UIManager.h"
#include "screens/squad/PanelMenuSquadInfo.h"
#include "screens/squad/PanelMenuSquadInfoSelectObject.h"
#include "screens/squad/PanelMenuSquadInfoUpgradeObject.h"
#include "screens/tutorial/ShownScreen.h"
#include "screens/tutorial/TutorialManager.h"

using Overlay = PanelTutorialEvents;

// A value that changes whenever the robot gains experience.
static std::pair<int, int> StateOf(const CharacterDetails& robot) { return {robot.m_currentLevel, robot.m_currentXp}; }

Routine TutorialManager::DelayedMenuTutorialUpgrade_1() {
    co_await BeginMenuTutorial(eTutorial::UPGRADE_1);
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::SQUAD);
    auto screen = [] { return ShownScreen<PanelMenuSquadInfo>(UIManager::Instance->_pnlMenuSquadInfo); };
    while (!screen()) co_await NextFrame();
    Ref<PanelMenuSquadInfo> squad = screen();
    squad->ChangeState(eSquadInfoState::SELECT, false);
    co_await Say("k_TUT_UPGRADE_1_1");

    Hint("k_TUT_UPGRADE_1_2");
    LessonEvents::OnRobotsShown();
    squad->Select().HighlightSelectObjects(true);
    while (squad->State() != eSquadInfoState::DETAILS) {
        PanelMenuSquadInfoSelectObject* first = squad->Select().GetSelectObject();
        if (first && ConfirmPressed(first->Object())) first->OnButton_Select();
        co_await NextFrame();
    }
    squad->Select().HighlightSelectObjects(false);
    Overlay::OnTutorialHideEvent(true, false, false);
    co_await RealSeconds(0.75f);
    co_await UseMaterial(squad);

    squad->ChangeState(eSquadInfoState::SELECT, false);
    co_await Seconds(0.3f);
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::STORY);
    EndMenuTutorial();
    PlayerTeamSystem& shows = *PlayerData::Instance->m_PlayerTeamSystem;
    if (shows.SetValidActiveTeamConfig()) shows.CheckForTeamSelectPopupAfterNetworkError();
    co_await WaitForPopups();
    UIManager::Instance->GetMenuTutorialActive();
}

static int ChipsToNextLevel(const CharacterDetails& robot, const PanelMenuSquadInfoUpgradeObject& slot) {
    int xp = robot.GetRequiredXPToLevelFromCurrent(robot.m_currentLevel + 1), each = std::max(1, slot.XP());
    return std::max(1, (xp + each - 1) / each);
}

// Gives the player a material, and waits until the robot's page shows it.
Routine TutorialManager::GiveMaterial(Thing material, int count) {
    for (; count > 0; --count) PlayerData::Instance->m_PlayerInventory->Add(material);
    PanelMenuSquadInfoEvents::OnLevelUpItemRefreshEvent();
    co_await NextFrame();
}

// Lets the player raise the robot by one level with chips.
Routine TutorialManager::UseMaterial(Ref<PanelMenuSquadInfo> squad) {
    PanelMenuSquadInfoDetails& details = squad->Details();
    const Thing any{eItemCategory::CHAR_LEVELUP_MATERIAL, eTierType::TIER_1};
    while (details.GetLevelUpObjects().empty()) co_await GiveMaterial(any, 1);
    Ref<PanelMenuSquadInfoUpgradeObject> slot = details.GetLevelUpObjects().front();
    const int chips = ChipsToNextLevel(*details.Character(), *slot);
    const Thing chip{eItemCategory::CHAR_LEVELUP_MATERIAL, slot->LevelMat()->m_tier, slot->LevelMat()->m_color};
    co_await GiveMaterial(chip, chips - slot->Held());
    slot = details.GetLevelUpObjects().front();
    Overlay::OnTutorialHeightEvent(TextAboveSquad, 130);  // the robot's stats and the button stay visible
    Hint("k_TUT_UPGRADE_1_3");
    PointAt(slot->Object(), "Default");
    while (!slot->Chosen()) {
        if (ConfirmPressed(slot->Object())) slot->OnButton_Select();
        co_await NextFrame();
    }
    Release(slot->Object());
    LessonEvents::OnMaterialChosen(*slot->LevelMat());
    slot->Choose(chips);  // one press chooses all chips that the level needs
    details.RefreshUpgradeProjected(false);

    PlayerWallet& wallet = *PlayerData::Instance->m_wallet;
    std::int64_t missing = chips * slot->GetProjUpgradeCost(details.Character()->m_characterColors) - wallet.Cash();
    if (missing > 0) wallet.AttemptCredit(eCurrency::Cash, int(missing));
    co_await WaitForUpgrade(squad);
}

Routine TutorialManager::WaitForUpgrade(Ref<PanelMenuSquadInfo> squad) {
    PanelMenuSquadInfoDetails& details = squad->Details();
    Ref<SceneObject> button = details.UpgradeButton();
    auto before = StateOf(*details.Character());
    Hint("k_TUT_UPGRADE_1_4");
    PointAt(*button, "Default");
    while (StateOf(*details.Character()) == before) co_await NextFrame();
    Release(*button);
    Overlay::OnTutorialHideEvent(true, false, false);
    Overlay::OnTutorialBlockEvent(false);  // the player may skip the result
    co_await Seconds(0.5f);
    auto isBack = [&] {  // on the robot's page or on the list of robots
        return squad->State() == eSquadInfoState::DETAILS || squad->State() == eSquadInfoState::SELECT;
    };
    while (UIManager::Instance->BlockActive() || !isBack()) co_await NextFrame();
    Overlay::OnTutorialBlockEvent(true);
}
