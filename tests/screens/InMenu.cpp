#include "InMenu.h"

#include <fmt/format.h>

#include "GameScenes.h"
#include "engine/net/Http.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Scenes.h"
#include "hub/GameManager.h"
#include "player/PlayerData.h"
#include "player/TutorialProgressionData.h"
#include "player/items/XpLevels.h"
#include "progression/PlayerProgressionData.h"
#include "screens/frame/UIManager.h"
#include "screens/items/RewardFlight.h"
#include "tester/Walkthrough.h"
#include "ui/PopUpBase.h"
#include "ui/PopupManager.h"

bool InMenu::Start(std::initializer_list<eTutorial> learnt) {
    // Each frame waits for answers, because the services need real time, and the frames are faster.
    engine::Http::SetFrameWait(5);
    GameScenes::Register();
    Scenes::Load("_Intro");
    if (Settings::GetInt("EulaAccepted")) return PassTheTitle();  // an earlier test has left its player
    if (!ShownWithin("PanelMenuEula", 20)) return false;
    auto& steps = *PlayerProgressionData::Instance->m_tutorial;
    for (eTutorial step : learnt) steps.SetTutorialComplete(step);
    if (!learnt.size()) steps.SetTutorialCompleteAll();
    return Press("PanelMenuEula", "OnButton_Accept") && Arrive();
}

void InMenu::Reach(int level) {
    XpLevels& levels = *PlayerData::Instance->m_XpLevels;
    levels.AddXp(int(levels.GetXpRequired(levels.m_CurrentXpLevel, level)));
    HearOfLevels();
}
void InMenu::HearOfLevels() {
    PlayerData::Instance->m_XpLevels->CacheXpLevelUp();
    PlayerData::Instance->m_XpLevels->levelUpModes.clear();
}

bool InMenu::StartAgain() {
    engine::Reset();
    Scenes::Load("_Intro");
    return PassTheTitle();
}

bool InMenu::TakeRewards() {
    constexpr const char* popup = "PanelPopupItemReward";
    return ShownWithin(popup, 10) && RunUntil(
                                         [this] {
                                             if (ui.CanPress(popup, "OnButton_Center"))
                                                 ui.Press(popup, "OnButton_Center");
                                             return !ui.Find(popup) && !RewardFlight::IsUnderWay();
                                         },
                                         30);
}

bool InMenu::MapStays() {
    auto isAway = [this] {
        PopupManager::Instance->AttemptClosePopup();
        auto* map = ui.Find("PanelMenuNodeSelect");
        return !map || map->Get<UIWidget>()->Alpha() < 1;
    };
    return !RunUntil(isAway, 10);
}

bool InMenu::OpenTab(std::string_view title) {
    for (int i = 0; ui.Find(fmt::format("Tab_{}", i)); ++i)
        if (std::string tab = fmt::format("Tab_{}", i); ui.Text(tab, "labelSelected") == title)
            return Press("PanelMenuSubNavigation", tab);
    return false;
}

bool InMenu::EnterFight(std::string_view node) { return Press(node, "OnButton_Select") && EnterFight(); }
bool InMenu::EnterFight() {
    auto isThere = [&] {
        if (ui.CanPress("PanelMenuNarration", "OnButton_Skip")) ui.Press("PanelMenuNarration", "OnButton_Skip");
        return UIManager::State() == UIManager::UIState::GAME;
    };
    return PressFight() && RunUntil(isThere, 60);
}

// While daily rewards can be claimed, their popup has no button to close it, so it is closed directly.
bool InMenu::PutAway() {
    PopupManager& popups = *PopupManager::Instance;
    const PopUpBase* shown = popups.ActivePopup();
    if (ui.Find("PanelPopupDailyRewards")) popups.DeactivatePopup();
    // The back key doesn't close some popups, such as the one about the first loot case. Return does.
    else if (shown && shown->restrictBackbutton) Walkthrough::Hold(engine::Key::Return);
    else return popups.AttemptClosePopup();
    return true;
}

bool InMenu::PassTheTitle() {
    if (!ShownWithin("PanelMenuIntro", 30)) return false;
    engine::RunFrames(60);
    return ui.Press("PanelMenuIntro", "OnButton_Skip") && Arrive();
}
bool InMenu::Arrive() {
    if (!ShownWithin("PanelMenuHome", 30)) return false;
    engine::RunFrames(60);
    // Popups about new robots may be open. They disappear by themselves when another save is loaded.
    if (ui.Find("PanelPopupItemReward") && !TakeRewards() && ui.Find("PanelPopupItemReward")) return false;
    auto popup = [] { return PopupManager::Instance->PopupActive(); };
    while (RunUntil(popup, 1)) {  // closes the popups of a new session
        engine::RunFrames(30);
        if (!PutAway()) return false;
    }
    return true;
}
