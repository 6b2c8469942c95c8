#pragma once
#include "engine/widgets/Widgets.h"
#include "screens/alliance/AllianceSign.h"

class EventData;
class QV_GameScore;

class PanelMenuAllianceSeasonCompleteObject : public engine::UIView {
public:
    void EnableAlliance(const QV_GameScore& alliance, bool isOwn);
    void DisableAlliance() { Object().SetActive(false); }

protected:
    WIDGET(UISprite, spriteBkg);
    WIDGET(AllianceSign, spriteClan);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelPoints);
    WIDGET(UILabel, labelRank);
};

// The result of the last season, shown until the next one begins: the best alliances, and the player's.
class PanelMenuAllianceSeasonComplete : public engine::UIView {
public:
    // `hasFailed`: the service couldn't send the season's ranking.
    void EnableSeason(const EventData& season, bool hasFailed);
    Event<> OnLeaderboard;
    HANDLER(OnButton_Leaderboard) { OnLeaderboard(); }

protected:
    WIDGET(UILabel, labelSeasonCompleteTitle);
    WIDGET(UIGrid, gridSeasonComplete);
    WIDGETS(PanelMenuAllianceSeasonCompleteObject, objAllianceSeasonComplete);
    WIDGET(PanelMenuAllianceSeasonCompleteObject, objAllianceSeasonCompleteYou);
    WIDGET(SceneObject, objSeasonCompleteEmpty);
    WIDGET(UILabel, labelNext);

private:
    Routine CountDown();
};
