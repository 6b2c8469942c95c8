#pragma once
#include <vector>

#include "ui/PopUpBase.h"

enum class eCurrency : int;

// One currency: how much of it the player has, and what it buys.
class PanelPopupCurrencyInfoObject : public engine::UIView {
public:
    void EnableCurrency(eCurrency currency);
    HANDLER(OnButton_Select);  // tells more, for example where to earn it

private:
    void Bound() override;
    WIDGET(UISprite, spriteCurrency);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, labelCurrency);

    eCurrency _currency{};
};

// Lists the given currencies: how much of each the player has, and what it buys.
class PanelPopupCurrencyInfo : public PopUpBase {
public:
    static void Open(const std::vector<eCurrency>& currencies);
    HANDLER(OnButton_Boosts);

protected:
    WIDGET(UIGrid, gridCurrency);
    WIDGET(SceneObject, objBoostBadge);  // how many cash boosts the player has
    WIDGET(UILabel, labelBoosts);
};
