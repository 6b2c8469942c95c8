#pragma once
#include "engine/widgets/Widgets.h"

class PanelMenuVersusDefenseObject;

// The robots that the player lends to his alliance's defence.
class PanelMenuAllianceSelectDefense : public engine::UIView {
public:
    void LoadDefense();

    Event<int> OnDefenseSelect;  // a place
    Event<> OnMap;
    HANDLER(OnButton_DefenseSelect) { OnMap(); }

private:
    WIDGET(UIGrid, gridDefense);
    WIDGET(UILabel, labelRating);
    WIDGET(SceneObject, buttonMap);
    WIDGET(SceneObject, labelWait);  // the rival isn't known yet

    std::vector<Ref<PanelMenuVersusDefenseObject>> defenseObjects;
};
