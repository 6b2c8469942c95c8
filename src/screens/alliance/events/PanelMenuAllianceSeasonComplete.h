#pragma once
#include "engine/widgets/Widgets.h"
#include "screens/alliance/AllianceSign.h"

class EventData;
class QV_GameScore;

// One alliance and what it has reached.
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

// Between two seasons: the three best alliances of the last one, and the player's.
class PanelMenuAllianceSeasonComplete : public engine::UIView {
public:
    void EnableSeason(const EventData& season, bool hasFailed);  // its board is missing, and won't come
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
