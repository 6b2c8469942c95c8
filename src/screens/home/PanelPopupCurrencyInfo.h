#pragma once
#include <vector>

#include "ui/PopUpBase.h"

enum class eCurrency : int;

// One currency: how much the player has, and what it is good for.
class PanelPopupCurrencyInfoObject : public engine::UIView {
public:
    void EnableCurrency(eCurrency currency);
    HANDLER(OnButton_Select);  // what it is for, and where it is earned

private:
    void Bound() override;
    WIDGET(UISprite, spriteCurrency);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, labelCurrency);

    eCurrency _currency{};
};

// All that the player can pay with.
class PanelPopupCurrencyInfo : public PopUpBase {
public:
    static void Open(const std::vector<eCurrency>& currencies);
    HANDLER(OnButton_Boosts);

protected:
    WIDGET(UIGrid, gridCurrency);
    WIDGET(SceneObject, objBoostBadge);  // of those for cash that he holds
    WIDGET(UILabel, labelBoosts);
};
