#pragma once
#include "economy/ItemTypes.h"
#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

// One kind of refill: the player uses what he holds, and buys what he lacks.
class PanelMenuEnergyObject : public engine::UIView {
public:
    bool EnableItem(eEnergyRefillsTypes type, Callback<> changed);  // false, and hidden: neither held nor for sale
    HANDLER(OnButton_Select);

protected:
    WIDGET(UISprite, spriteButton);
    WIDGET(UILabel, labelAmount);
    WIDGET(UILabel, labelOwned);
    WIDGET(UISprite, spriteCost);

private:
    eEnergyRefillsTypes _type{};
    Callback<> _changed;
};

// How much energy there is, when the next of it comes, and the refills that the player holds or may buy.
class PanelPopupEnergyInfo : public PopUpBase {
public:
    static void Open();

protected:
    WIDGET(UIProgressBar, barDefaultEnergy);
    WIDGET(UILabel, LabelDefaultEnergyCount);
    WIDGET(UILabel, labelDefaultTimer);
    WIDGET(UIGrid, gridRefills);
    WIDGET(PanelMenuEnergyObject, unitObj);
    WIDGET(PanelMenuEnergyObject, maxObj);
    WIDGET(SceneObject, objNone);
    void CompleteEnablePanel() override;

private:
    void ShowPopup();
    Routine DelayedUpdateEnergy();
};
