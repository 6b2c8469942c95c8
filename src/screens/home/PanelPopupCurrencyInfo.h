#pragma once
#include <vector>

#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

enum class eCurrency : int;

// One currency: how much the player has, and what it is good for.
class PanelPopupCurrencyInfoObject : public engine::UIView {
public:
    void EnableCurrency(eCurrency currency);

protected:
    WIDGET(UISprite, spriteCurrency);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, labelCurrency);
};

// All that the player can pay with.
class PanelPopupCurrencyInfo : public PopUpBase {
public:
    static void Open(const std::vector<eCurrency>& currencies);

protected:
    WIDGET(UIGrid, gridCurrency);
};
