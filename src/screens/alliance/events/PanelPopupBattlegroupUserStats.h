#pragma once
#include "screens/alliance/events/PanelMenuBattleGroupMapObject.h"
#include "ui/PopUpBase.h"

class EventData;
struct UserStats;

// What one member has done in his battle group, and how his robots are after it.
class PanelMenuBattlegroupStatObject : public engine::UIView {
public:
    void EnableTeam(const std::string& userName, const UserStats& stats);
    static std::string ItemsUsed(const UserStats& stats);  // "3/15", or their number where there is no limit

protected:
    WIDGET(UILabel, labelUserName);
    WIDGET(UILabel, labelContribution);
    WIDGET(UILabel, labelWins);
    WIDGET(UILabel, labelItemsAvailable);
    WIDGETS(UISprite, spritesCharacterFrame);
    WIDGETS(UITexture, texturesCharacter);
    WIDGETS(UIProgressBar, barsHealth);
};

// How far a battle group has come, and who fights in it.
class PanelPopupBattlegroupUserStats : public PopUpBase {
public:
    static void Open(const Ptr<EventData>& event, int group);  // of its running set

protected:
    WIDGET(UILabel, title);
    WIDGET(PanelMenuBattleGroupMapObject, objMap);
    WIDGET(UIScrollView, scrollPlayers);
    WIDGET(UIGrid, gridPlayers);
    WIDGET(SceneObject, objEmpty);
    WIDGET(SceneObject, objColumns);

    void ShowGroup();
    Ptr<EventData> _event;
    std::size_t _group = 0;
    std::vector<Ref<PanelMenuBattlegroupStatObject>> _players;
};
