#pragma once
#include "player/items/EventSetItemsUsage.h"
#include "screens/alliance/events/PanelMenuBattleGroupMapObject.h"
#include "ui/PopUpBase.h"

class EventData;
struct UserStats;

class PanelMenuBattlegroupStatObject : public engine::UIView {
public:
    void EnableTeam(const std::string& userName, const UserStats& stats);
    // How many items were used, and the limit, for example "3/15". Without a limit, only the number.
    static std::string ItemsUsed(const EventSetItemsUsage::Used& items);

protected:
    WIDGET(UILabel, labelUserName);
    WIDGET(UILabel, labelContribution);
    WIDGET(UILabel, labelWins);
    WIDGET(UILabel, labelItemsAvailable);
    WIDGETS(UISprite, spritesCharacterFrame);
    WIDGETS(UITexture, texturesCharacter);
    WIDGETS(UIProgressBar, barsHealth);
};

class PanelPopupBattlegroupUserStats : public PopUpBase {
public:
    static void Open(const Ptr<EventData>& event, int group);  // `group` is an index in the current set of maps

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
