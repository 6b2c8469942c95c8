#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

struct BattleGroupData;
struct UserStats;

// What one member has done in his battle group.
class PanelMenuBattlegroupStatObject : public engine::UIView {
public:
    void EnableTeam(const std::string& userName, const UserStats& stats);

protected:
    WIDGET(UILabel, labelUserName);
    WIDGET(UILabel, labelContribution);
    WIDGET(UILabel, labelWins);
};

// Who fights in a battle group.
class PanelPopupBattlegroupUserStats : public PopUpBase {
public:
    static void Open(const BattleGroupData& group);

protected:
    WIDGET(UILabel, title);
    WIDGET(UIScrollView, scrollPlayers);
    WIDGET(UIGrid, gridPlayers);
    WIDGET(SceneObject, objEmpty);
};
