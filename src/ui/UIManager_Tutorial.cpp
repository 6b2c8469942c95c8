#include "app/GameManager.h"
#include "config/Localization.h"
#include "engine/resources/Settings.h"
#include "progression/ProgressionTypes.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/tutorial/TutorialManager.h"
#include "progression/tutorial/TutorialProgressionData.h"
#include "save/PlayerData.h"
#include "save/PlayerProgressionData.h"
#include "ui/UIManager.h"
#include "ui/events/PanelNotificationEvents.h"

namespace {

TutorialProgressionData& Steps() { return *GameManager::Instance->ProgressionData().m_tutorial; }
bool IsDefaultStory() { return !GameManager::Instance->StoryModeMgr().IsExtendedStory(); }

bool IsNodeDone(int episode, int node) {
    auto story = GameManager::Instance->ProgressionData().GetStoryModeData(-1);
    return story->GetNodeStatus(-1, 0, episode, 0, node) >= eStatus::COMPLETED;
}

}  // namespace

// A step whose story node is already done is marked, never played.
bool UIManager::GetGameplayTutorialActive() {
    auto& tutorial = *TutorialManager::Instance;
    if (!Steps().GetTutorialComplete(eTutorial::GAMEPLAY_1)) {
        if (!IsDefaultStory() || !IsNodeDone(0, 0)) {
            tutorial.InitGameplayTutorial(eTutorial::GAMEPLAY_1);
            return true;
        }
        Steps().SetTutorialComplete(eTutorial::GAMEPLAY_1);
    }
    if (!Steps().GetTutorialComplete(eTutorial::GAMEPLAY_2)) {
        if (!IsDefaultStory() || !IsNodeDone(1, 0)) {
            if (!Steps().GetTutorialComplete(eTutorial::LOOT_1)) return false;
            tutorial.InitGameplayTutorial(eTutorial::GAMEPLAY_2);
            return true;
        }
        Steps().SetTutorialComplete(eTutorial::GAMEPLAY_2);
    }
    if (!IsDefaultStory() || Steps().GetTutorialComplete(eTutorial::GAMEPLAY_3)) return false;
    if (IsNodeDone(1, 1)) {
        Steps().SetTutorialComplete(eTutorial::GAMEPLAY_3);
        return false;
    }
    if (!Steps().GetTutorialComplete(eTutorial::STORY_2)) return false;
    tutorial.InitGameplayTutorial(eTutorial::GAMEPLAY_3);
    return true;
}

// The steps of the menu are still to come and count as done; what remains is the notice that an account is safer.
void UIManager::GetMenuTutorialActive() {
    if (Settings::GetInt("LoginFB_NotificationShown")) return;
    if (GameManager::IsLocalProfile) PanelNotificationEvents::AddMessage("", Localize("k_LOGIN_ALERT"), 5, 0);
    Settings::SetInt("LoginFB_NotificationShown", 1);
}

// After an update: marks what the player has already done, and starts nothing.
void UIManager::GetMenuTutorialActive_RESET_ONLY() {
    auto mark = [](eTutorial step, bool done) {
        if (done) Steps().SetTutorialComplete(step);
        return done || Steps().GetTutorialComplete(step);
    };
    bool story = IsDefaultStory();
    if (!mark(eTutorial::LOOT_1, GameManager::Instance->MyPlayerData().m_ownedCharacters.size() >= 3)) return;
    if (!mark(eTutorial::STORY_1, story && IsNodeDone(1, 0))) return;
    mark(eTutorial::STORY_2, story && IsNodeDone(1, 1));
}
