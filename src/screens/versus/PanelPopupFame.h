#pragma once
#include "config/services/LeaderboardManager.h"
#include "screens/liveevents/PanelPopupLeaderboard.h"
#include "screens/settings/PanelMenuSettingsToggleObject.h"

// Who has won most versus fights: today, this week or ever, of all players, of friends or of the player's country.
class PanelPopupFame : public PanelPopupLeaderboard {
public:
    static void Open();
    static void TellScore();  // the service has to know it before the day's first fight

private:
    WIDGET(PanelMenuSettingMultipleToggleObject, toggleType);
    WIDGET(PanelMenuSettingMultipleToggleObject, toggleCategory);
    void InitializePanel() override;

    void Ask();
    void ShowBoard();
    std::vector<LeaderboardPlayer> Rows();  // of the board that is shown
    LeaderBoardType type = LeaderBoardType::DAILY;
    LeaderBoardCategory category = LeaderBoardCategory::GLOBAL;
};
