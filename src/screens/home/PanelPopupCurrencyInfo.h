#pragma once
#include <vector>

#include "ui/PopUpBase.h"

enum class eCurrency : int;

class PanelPopupCurrencyInfoObject : public engine::UIView {
public:
    void EnableCurrency(eCurrency currency);
    HANDLER(OnButton_Select);

private:
    void Bound() override;
    WIDGET(UISprite, spriteCurrency);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, labelCurrency);

    eCurrency _currency{};
};

class PanelPopupCurrencyInfo : public PopUpBase {
public:
    static void Open(const std::vector<eCurrency>& currencies);
    HANDLER(OnButton_Boosts);

protected:
    WIDGET(UIGrid, gridCurrency);
    WIDGET(SceneObject, objBoostBadge);
    WIDGET(UILabel, labelBoosts);
};
