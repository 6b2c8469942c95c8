#pragma once
#include "engine/widgets/Widgets.h"
#include "screens/items/FilterTypes.h"

// One thing of a set that a list can be narrowed to.
class PanelMenuFilterTypeObject : public engine::UIView {
public:
    VALUE(eFilterType, type, eFilterType::NONE);
    VALUE(int, typeIndex, 0);
    void InitFilter(eFilterMode mode);  // writes what it stands for
    void ToggleFilter(bool toggle);
    HANDLER(OnButton_Select);

protected:
    WIDGET(UISprite, spriteBorder);
    WIDGET(UISprite, spriteFilter);
    WIDGET(UILabel, labelFilter);
};
