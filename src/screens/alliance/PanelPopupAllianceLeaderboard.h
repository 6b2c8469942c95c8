#pragma once
#include "screens/alliance/AllianceSign.h"
#include "screens/liveevents/PanelPopupLeaderboard.h"

class EventData;

// A member with his best robot, or an alliance with its sign.
class PanelPopupAllianceLeaderboardObject : public PanelPopupLeaderboardObject {
public:
    void EnablePlayer(const LeaderboardPlayer& player) override;

protected:
    WIDGET(AllianceSign, sign);
    WIDGET(UISprite, spriteFrame);
    WIDGET(UITexture, textureCharacter);
};

// How strong the members of the player's alliance are, and how strong the alliances; or what both have won in a season.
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
    void ShowSeason();
    bool _local = true, _isNew = true;  // the second: the list that he has chosen hasn't come yet
    bool _hasFailed = false;            // the service, when it was asked for the season's
    Ptr<EventData> _season;
};
