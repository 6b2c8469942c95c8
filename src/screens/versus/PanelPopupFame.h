#pragma once
#include "config/services/LeaderboardManager.h"
#include "screens/liveevents/PanelPopupLeaderboard.h"
#include "screens/settings/PanelMenuSettingsToggleObject.h"

// The leaderboards of the most versus wins: today, this week or ever, among all players, friends or players of the same
// country.
class PanelPopupFame : public PanelPopupLeaderboard {
public:
    static void Open();
    static void TellScore();  // sends the player's score to the service

private:
    WIDGET(PanelMenuSettingMultipleToggleObject, toggleType);
    WIDGET(PanelMenuSettingMultipleToggleObject, toggleCategory);
    void InitializePanel() override;

    void Ask();
    void ShowBoard();
    std::vector<LeaderboardPlayer> Rows();
    LeaderBoardType type = LeaderBoardType::DAILY;
    LeaderBoardCategory category = LeaderBoardCategory::GLOBAL;
};
