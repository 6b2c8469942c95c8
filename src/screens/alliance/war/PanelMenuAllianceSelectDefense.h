#pragma once
#include "engine/widgets/Widgets.h"

class PanelMenuVersusDefenseObject;

// The robots with which the player defends the alliance's map in a war.
class PanelMenuAllianceSelectDefense : public engine::UIView {
public:
    void LoadDefense();

    Event<int> OnDefenseSelect;  // the player has pressed the defender in this position
    Event<> OnMap;
    HANDLER(OnButton_DefenseSelect) { OnMap(); }

private:
    WIDGET(UIGrid, gridDefense);
    WIDGET(UILabel, labelRating);
    WIDGET(SceneObject, buttonMap);
    WIDGET(SceneObject, labelWait);

    std::vector<Ref<PanelMenuVersusDefenseObject>> defenseObjects;
};
