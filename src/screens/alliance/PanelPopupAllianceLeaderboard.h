#pragma once
#include <optional>

#include "screens/alliance/AllianceSign.h"
#include "screens/liveevents/PanelPopupLeaderboard.h"

class EventData;

// A row with a member and that member's best robot, or with an alliance and its sign.
class PanelPopupAllianceLeaderboardObject : public PanelPopupLeaderboardObject {
public:
    void EnablePlayer(const LeaderboardPlayer& player) override;

protected:
    WIDGET(AllianceSign, sign);
    WIDGET(UISprite, spriteFrame);
    WIDGET(UITexture, textureCharacter);
};

// Ranks the members of the player's alliance, or the alliances, by strength or by their points in a season.
class PanelPopupAllianceLeaderboard : public PanelPopupLeaderboard {
public:
    static void Open(Ptr<EventData> season = {});

    HANDLER(OnButton_Local);
    HANDLER(OnButton_Global);
    HANDLER(OnButton_Help);

private:
    WIDGET(SceneObject, buttonHelp);
    WIDGET(UISprite, spriteLocal);
    WIDGET(UISprite, spriteGlobal);
    const char* RowResource() const override {
        return "03_UI_Assets/Prefabs/Popup/PanelPopupAllianceLeaderboardObject";
    }

    void ToggleLeaderboard(bool local);
    void Ask();
    void AskForSeason();
    void Show(const std::string& title, const std::vector<LeaderboardPlayer>& rows);
    void ShowMembers();
    void ShowAlliances();
    void ShowSeason();
    bool _local = true, _isNew = true;  // `_isNew`: the next list replaces the rows, in place of updating them
    bool _hasFailed = false;
    // The strongest alliances. Unset until the service has sent them.
    std::optional<std::vector<LeaderboardPlayer>> _alliances;
    Ptr<EventData> _season;
};
