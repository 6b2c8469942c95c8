#include <algorithm>

#include "app/GameManager.h"
#include "characters/COwnedCharacter.h"
#include "characters/PlayerInventory.h"
#include "characters/Team.h"
#include "characters/TeamSystem.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "economy/ItemInventory.h"
#include "economy/ItemTypes.h"
#include "economy/OwnedGacha.h"
#include "economy/RewardAnalyser.h"
#include "economy/SpecialCurrencyManager.h"
#include "economy/TimedGachaManager.h"
#include "economy/XpLevels.h"
#include "engine/resources/Settings.h"
#include "fight/events/TutorialEvents.h"
#include "progression/ProgressionTypes.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/tutorial/DueLessons.h"
#include "progression/tutorial/LessonEvents.h"
#include "progression/tutorial/TutorialProgressionData.h"
#include "save/PlayerData.h"
#include "save/PlayerProgressionData.h"
#include "save/PlayerSaveData.h"
#include "screens/home/PanelPopupLevelUp.h"
#include "screens/story/PanelPopupModeUnlocked.h"
#include "ui/Gains.h"
#include "ui/UIManager.h"
#include "ui/events/PanelNotificationEvents.h"

namespace {

TutorialProgressionData& Steps() { return *PlayerProgressionData::Instance->m_tutorial; }
bool IsDefaultStory() { return !StoryModeManager::Instance().IsExtendedStory(); }

bool IsNodeDone(int episode, int node) {
    auto story = PlayerProgressionData::Instance->GetStoryModeData(-1);
    return story->GetNodeStatus(-1, 0, episode, 0, node) >= eStatus::COMPLETED;
}

bool HoldsLootCase() {
    const auto& held = PlayerData::Instance->m_PlayerInventory->m_ItemsInventory->m_OwnedGachaInventory;
    return std::ranges::any_of(held, [](const auto& entry) { return entry.second->Quantity() > 0; });
}

}  // namespace

// A step whose story node is already done is marked, never played. Only the very first fight begins by itself. To the
// others the player comes from the menu, where he says who fights; so he does again when he has left one.
bool UIManager::GetGameplayTutorialActive(bool askedInMenu) {
    if (!Steps().GetTutorialComplete(eTutorial::GAMEPLAY_1)) {
        if (!IsDefaultStory() || !IsNodeDone(0, 0)) {
            LessonEvents::OnPrepareGuidedFight(eTutorial::GAMEPLAY_1);
            return true;
        }
        Steps().SetTutorialComplete(eTutorial::GAMEPLAY_1);
    }
    if (!Steps().GetTutorialComplete(eTutorial::GAMEPLAY_2)) {
        if (!IsDefaultStory() || !IsNodeDone(1, 0)) {
            if (!askedInMenu || !Steps().GetTutorialComplete(eTutorial::LOOT_1)) return false;
            LessonEvents::OnPrepareGuidedFight(eTutorial::GAMEPLAY_2);
            return true;
        }
        Steps().SetTutorialComplete(eTutorial::GAMEPLAY_2);
    }
    if (!IsDefaultStory() || Steps().GetTutorialComplete(eTutorial::GAMEPLAY_3)) return false;
    if (IsNodeDone(1, 1)) {
        Steps().SetTutorialComplete(eTutorial::GAMEPLAY_3);
        return false;
    }
    if (!askedInMenu) return false;
    LessonEvents::OnPrepareGuidedFight(eTutorial::GAMEPLAY_3);
    return true;
}

// The robots of the two first loot cases, for a player who is past those and has no robot: nobody can play without one.
void UIManager::GiveFirstRobots() {
    PlayerData& player = *PlayerData::Instance;
    const std::size_t owned = player.m_ownedCharacters.size();
    if (!Steps().GetTutorialComplete(eTutorial::LOOT_1) || owned >= 2) return;
    const TUTORIAL_DATA& tutorial = GameVariables::Instance().TutorialData;
    std::vector<RewardItem> robots{{tutorial.TutorialChar_2_2, tutorial.Tutorial_CharRarity_2}};
    if (owned == 0) robots.emplace(robots.begin(), tutorial.TutorialChar_2_1, tutorial.Tutorial_CharRarity_2);
    RewardAnalyser::ProcessRewardList(robots);
    for (GachaType unopened : {GachaType::FTUE1, GachaType::FTUE2})  // these were in there
        player.m_PlayerInventory->RemoveGacha(unopened, 1);
    RewardAnalyser::CacheRewards(eGameMode::MAX,
                                 Localize(owned == 0 ? "k_UI_FIRST_ROBOTS_TITLE" : "k_UI_SECOND_ROBOT_TITLE"),
                                 Localize(owned == 0 ? "k_UI_FIRST_ROBOTS_INFO" : "k_UI_SECOND_ROBOT_INFO"), robots);
    std::vector<SquadInfo> squad;
    for (const auto& [key, robot] : player.m_ownedCharacters)
        squad.emplace_back(robot->m_CharacterName, robot->m_RarityType);
    Team& team = player.m_teamSystem->m_storyModeTeam;
    team.SetTeamEditable(true);
    team.SetCharactersForSlots(eGameMode::STORY_MODE, squad, "");
    PlayerSaveData::Instance->Save(SaveTo::Disk);
}

// What the player has done by himself he need not be taught.
void UIManager::MarkLearntLessons() {
    const PlayerData& player = *PlayerData::Instance;
    if (!Steps().GetTutorialComplete(eTutorial::GAMEPLAY_1)) return;
    if (player.m_ownedCharacters.size() >= 2) Steps().SetTutorialComplete(eTutorial::LOOT_1);
    if (IsNodeDone(1, 0)) Steps().SetTutorialComplete(eTutorial::STORY_1);
    if (IsNodeDone(1, 1)) Steps().SetTutorialComplete(eTutorial::STORY_2);
    if (IsNodeDone(3, 0)) Steps().SetTutorialComplete(eTutorial::STORY_3);  // it has waited for a fight that shows it
    if (!Steps().GetTutorialComplete(eTutorial::GAMEPLAY_3) || Steps().GetTutorialComplete(eTutorial::UPGRADE_1))
        return;
    // A player who has fought on since then began before this lesson existed, and needs no other lesson either.
    bool playedOn = IsNodeDone(1, 2);
    if (playedOn || player.GetUpgradedCharacter()) Steps().SetTutorialComplete(eTutorial::UPGRADE_1);
    for (eTutorial step : {eTutorial::HEAL_1, eTutorial::REVIVE_1})
        if (playedOn) Steps().SetTutorialComplete(step);
    TimedGachaManager::UpdateTimeGacha();  // the free cases may have waited for it
}

bool UIManager::StartDueLesson() {
    MarkLearntLessons();
    static constexpr std::pair<eTutorial, eTutorial> lessonAfter[] = {{eTutorial::GAMEPLAY_1, eTutorial::LOOT_1},
                                                                      {eTutorial::GAMEPLAY_1, eTutorial::STORY_1},
                                                                      {eTutorial::GAMEPLAY_2, eTutorial::STORY_2},
                                                                      {eTutorial::GAMEPLAY_3, eTutorial::UPGRADE_1},
                                                                      {eTutorial::UPGRADE_1, eTutorial::STORY_3}};
    eTutorial due = eTutorial::NONE;
    for (auto [before, lesson] : lessonAfter)
        if (due == eTutorial::NONE && Steps().GetTutorialComplete(before) && !Steps().GetTutorialComplete(lesson))
            due = lesson;
    // It leads to the next case: whoever holds one needs no guide, and finds what it says about classes later.
    if (due == eTutorial::STORY_3 && HoldsLootCase()) Steps().SetLeft(due), due = eTutorial::NONE;
    if (due == eTutorial::STORY_3 && !DueLessons::CanTakeUp(due)) due = eTutorial::NONE;  // it waits for another fight
    if (due == eTutorial::NONE && Steps().GetTutorialComplete(eTutorial::UPGRADE_1)) due = DueLessons::Repair();
    if (due == eTutorial::NONE) return false;
    if (TutorialEvents::Tutorial() == eTutorial::NONE) LessonEvents::OnStartLesson(due);
    return TutorialEvents::Active();  // or it waits until he comes home
}

static bool ShowGain(const PopupCallback& next) {
    return PanelPopupLevelUp::ShowLevelUp(next) || PanelPopupModeUnlocked::ShowModeUnlocked(next) ||
           RewardAnalyser::DisplayCachedRewards(eGameMode::STORY_MODE, next) ||
           RewardAnalyser::DisplayCachedRewards(eGameMode::QUEST, next) ||
           RewardAnalyser::DisplayOverdriveRewards(next);  // what became of a robot among them that he had
}

void ShowGains() {
    ShowGain([](const std::string&, PopupButtonClick, PopUpBase*) { ShowGains(); });
}

// One thing at a time: what the player has won, the lesson that is due, then the notice that an account is safer.
void UIManager::GetMenuTutorialActive() {
    if (ShowGain({this, [this](const std::string&, PopupButtonClick, PopUpBase*) { GetMenuTutorialActive(); }})) return;
    if (StartDueLesson()) return;
    SpecialCurrencyManager& special = *PlayerData::Instance->m_SpecialCurrencyMgr;
    if (special.m_special.isConverted) special.ShowSpecialConversionPopup();
    if (special.m_special2.isConverted) special.ShowSpecial2ConversionPopup();
    // It points at the player's name, and would lie over other pages' tabs.
    if (_stateMenu != MenuState::HOME || Settings::GetInt("LoginFB_NotificationShown")) return;
    if (GameManager::IsLocalProfile) PanelNotificationEvents::AddMessage("NoName", Localize("k_LOGIN_ALERT"), 5, 0);
    Settings::SetInt("LoginFB_NotificationShown", 1);
}

// After an update: marks what the player has already done, and starts nothing.
void UIManager::GetMenuTutorialActive_RESET_ONLY() {
    auto mark = [](eTutorial step, bool done) {
        if (done) Steps().SetTutorialComplete(step);
        return done || Steps().GetTutorialComplete(step);
    };
    if (!PlayerData::Instance->m_XpLevels->levelUpModes.empty()) return;
    bool story = IsDefaultStory();
    if (!mark(eTutorial::LOOT_1, PlayerData::Instance->m_ownedCharacters.size() >= 2)) return;
    if (!mark(eTutorial::STORY_1, story && IsNodeDone(1, 0))) return;
    mark(eTutorial::STORY_2, story && IsNodeDone(1, 1));
}
