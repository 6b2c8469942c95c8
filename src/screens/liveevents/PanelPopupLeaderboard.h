#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Ptr.h"
#include "ui/PopUpBase.h"

class EventData;
class QV_GameScores;

// One line of a board.
struct LeaderboardPlayer {
    int Rank = 0;
    std::string Name, Score;
    bool Player = false;  // the one who plays here
    std::string Extra;    // a badge's sprite
    std::string ClanTag;
    bool HideScore = false;    // unless it is the player himself
    bool SeasonPass = false;   // he has one that runs
    std::string UserName{};    // whose profile a press opens
    std::string ClanId{};      // or which alliance's page
    std::string CustomData{};  // what others see of him, or of it, at a glance
    bool IsBot = false;
    bool IsFriend = false, IsElsewhere = false;  // a friend's row may stand between those that are shown
    bool IsLocked = false;                       // by the service
    bool HasLeft = false;                        // the player's alliance, for which he has won this

    // The best of a board, and behind them those around the player.
    static std::vector<LeaderboardPlayer> RowsOf(const QV_GameScores& board, bool hideScore);
};

class PanelPopupLeaderboardObject : public engine::UIView {
public:
    virtual void EnablePlayer(const LeaderboardPlayer& player);
    void ToggleBadge(bool seasonPass, float time);  // where two share one place

    HANDLER(OnButton_SeasonPass);
    HANDLER(OnButton_Profile);

protected:
    WIDGET(UISprite, spriteBkg);
    WIDGET(UILabel, labelRank);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelScore);
    WIDGET(SceneObject, objSeasonPass);
    WIDGET(UISprite, spriteExtra);

private:
    bool hasBoth = false;
    LeaderboardPlayer _player;
};

// A board: the best, the player's own place, and a way to both. While it is open others win, too.
class PanelPopupLeaderboard : public PopUpBase {
public:
    // Of the past: it stays. The note stands below the title.
    static void Open(const std::string& title, const std::vector<LeaderboardPlayer>& players,
                     const std::string& note = "");
    static void Open(Ptr<EventData> event, const QV_GameScores& board, bool hidesPoints);

    HANDLER(OnButton_Top) { ScrollTo(0); }  // its beginning
    HANDLER(OnButton_You) { ScrollTo(playerIndex); }
    HANDLER(OnButton_Friends);  // only they, or all again

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UIScrollView, panelPlayers);
    WIDGET(UIGrid, gridPlayers);
    WIDGET(SceneObject, objEmpty);
    WIDGET(UILabel, labelNote, Optional);  // as why most rows have no points
    WIDGET(SceneObject, buttonTop);
    WIDGET(SceneObject, buttonPlayer);
    WIDGET(UIButton, buttonFriends, Optional);
    WIDGET(UILabel, labelFriends, Optional);

    void ShowPopup(const std::string& title, const std::vector<LeaderboardPlayer>& players);
    void Follow(const std::vector<LeaderboardPlayer>& players);  // the same list, as it is now
    void Watch(Callback<> ask) { ask_ = std::move(ask); }        // every few seconds, for what Follow shows
    virtual const char* RowResource() const { return "03_UI_Assets/Prefabs/Popup/PanelPopupLeaderboardObject"; }

private:
    static constexpr float TIME_TOGGLE = 3;
    void ShowRows();
    void ShowFromTop();
    void ScrollTo(std::size_t row);
    Routine DelayedUpdateLeaderboard();
    bool showsPass_ = true;
    Routine DelayedWatch();
    void CompleteEnablePanel() override;

    Callback<> ask_;
    std::string note_;
    std::vector<LeaderboardPlayer> players_;
    bool showsFriends_ = false;
    std::size_t playerIndex = 0, count_ = 0;
    float top_ = 0;  // where the list lies at its beginning
    std::vector<Ref<PanelPopupLeaderboardObject>> leaderboardObjects;
};
