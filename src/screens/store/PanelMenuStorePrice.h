#pragma once
#include "engine/widgets/Widgets.h"

struct StoreLook;

// The face of a button that buys something: what it costs, what it cost before, or what else a press does.
class PanelMenuStorePrice : public engine::UIView {
public:
    void Show(const StoreLook& look);

protected:
    WIDGET(UILabel, labelPrice);
    WIDGET(UISprite, spritePrice);
    WIDGET(UILabel, labelPriceBefore);
    WIDGET(UISprite, spriteSlash);
    VALUE(float, space, 240);  // for its texts
};

// How many were in a pack that now holds more, struck out.
class PanelMenuStoreQuantity : public engine::UIView {
public:
    void Show(const StoreLook& look);

protected:
    WIDGET(UILabel, labelQuantityDiscount);
    WIDGET(UISprite, spriteQuantityDiscountSlash);
};
