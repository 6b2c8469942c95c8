#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

struct BattleGroupNodeData;

// What one member has done at a place.
class PanelPopupNodePlayerObject : public engine::UIView {
public:
    void EnablePlayer(const std::string& userName, double damage, bool hasDefeated);

protected:
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelDamage);
    WIDGET(SceneObject, objDefeated);
};

// The members who have fought at a place of an alliance's map, whoever took most from its opponent first.
class PanelPopupNodePlayers : public PopUpBase {
public:
    static void Open(const BattleGroupNodeData& place);

protected:
    WIDGET(UIScrollView, scrollPlayers);
    WIDGET(UIGrid, gridPlayers);
};
