#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Ptr.h"
#include "ui/PopUpBase.h"

class EventData;
class QV_GameScores;

struct LeaderboardPlayer {
    int Rank = 0;
    std::string Name, Score;
    bool Player = false;  // this is the player of this game
    std::string Extra;    // sprite of the show for which the player fights
    std::string ClanTag;
    bool HideScore = false;  // the points are hidden, except on the row of the player of this game
    bool SeasonPass = false;
    std::string UserName{};    // a press on the row opens this player's profile
    std::string ClanId{};      // a press on the row opens this alliance's page
    std::string CustomData{};  // public data of the player or alliance
    bool IsBot = false;
    bool IsFriend = false, IsElsewhere = false;  // IsElsewhere: a friend who is only shown in the friends' list
    bool IsLocked = false;                       // the service has locked the profile
    bool HasLeft = false;  // the player has left the alliance whose members are listed, but the points stay there

    // The best of the leaderboard, the players around the player of this game, and friends, sorted by rank.
    static std::vector<LeaderboardPlayer> RowsOf(const QV_GameScores& board, bool hideScore);
};

class PanelPopupLeaderboardObject : public engine::UIView {
public:
    virtual void EnablePlayer(const LeaderboardPlayer& player);
    // If the player has both, shows either the season pass or a show's sign, which share one place.
    void ToggleBadge(bool seasonPass, float time);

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

// A leaderboard, with buttons that scroll to the top and to the player's own row.
class PanelPopupLeaderboard : public PopUpBase {
public:
    // Shows `players` as they are, without updating them.
    static void Open(const std::string& title, const std::vector<LeaderboardPlayer>& players,
                     const std::string& note = "");
    static void Open(Ptr<EventData> event, const QV_GameScores& board, bool hidesPoints);

    HANDLER(OnButton_Top) { ScrollTo(0); }
    HANDLER(OnButton_You) { ScrollTo(playerIndex); }
    HANDLER(OnButton_Friends);  // switches between friends only and everybody

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UIScrollView, panelPlayers);
    WIDGET(UIGrid, gridPlayers);
    WIDGET(SceneObject, objEmpty);
    WIDGET(UILabel, labelNote, Optional);  // for example why most rows have no points
    WIDGET(SceneObject, buttonTop);
    WIDGET(SceneObject, buttonPlayer);
    WIDGET(UIButton, buttonFriends, Optional);
    WIDGET(UILabel, labelFriends, Optional);

    void ShowPopup(const std::string& title, const std::vector<LeaderboardPlayer>& players);
    void Follow(const std::vector<LeaderboardPlayer>& players);
    void Watch(Callback<> ask) { ask_ = std::move(ask); }  // `ask` is called every few seconds, to ask for new rows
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
    float top_ = 0;
    std::vector<Ref<PanelPopupLeaderboardObject>> leaderboardObjects;
};
