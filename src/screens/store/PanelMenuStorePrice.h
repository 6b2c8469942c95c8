#pragma once
#include "engine/widgets/Widgets.h"

struct StoreLook;

// The text on a button that buys something: a price, with the old one if it is reduced, or a word such as "Free".
class PanelMenuStorePrice : public engine::UIView {
public:
    void Show(const StoreLook& look);

protected:
    WIDGET(UILabel, labelPrice);
    WIDGET(UISprite, spritePrice);
    WIDGET(UILabel, labelPriceBefore);
    WIDGET(UISprite, spriteSlash);
    VALUE(float, space, 240);
};

// The usual number of items in a pack, struck out while the pack has more.
class PanelMenuStoreQuantity : public engine::UIView {
public:
    void Show(const StoreLook& look);

protected:
    WIDGET(UILabel, labelQuantityDiscount);
    WIDGET(UISprite, spriteQuantityDiscountSlash);
};
