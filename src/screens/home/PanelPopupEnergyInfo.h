#pragma once
#include "core/CharacterTypes.h"
#include "player/items/ItemInfo.h"
#include "ui/PopUpBase.h"

enum class eEnergyRefillsTypes : int;

// One kind of refill: the player uses what he holds, and buys more; several at once if he wants to.
class PanelMenuEnergyObject : public engine::UIView {
public:
    // False, and hidden: neither held nor for sale.
    bool EnableItem(eEnergyRefillsTypes type, eEnergyMode energy, Callback<> changed);
    HANDLER(OnButton_Select);
    HANDLER(OnButton_Add) { SetCount(_count + 1); }
    HANDLER(OnButton_Subtract) { SetCount(_count - 1); }

private:
    WIDGET(UISprite, spriteButton);
    WIDGET(UILabel, labelAmount);
    WIDGET(UILabel, labelOwned);
    WIDGET(UILabel, labelDo);  // use one, or its price
    WIDGET(UISprite, spriteCost);
    WIDGET(SceneObject, objCount);
    WIDGET(UILabel, labelCount);
    WIDGET(UIWidget, buttonLess);
    WIDGET(UIWidget, buttonMore);

    int Most(const ItemInfo& refill, int held) const;
    void SetCount(int count);
    eEnergyRefillsTypes _type{};
    eEnergyMode _energy{};
    int _count = 1;  // to use or to buy
    Callback<> _changed;
};

// How much energy there is, when the next of it comes, and the refills that the player holds or may buy. The bar's
// button opens it, and a fight that asks for more than he has: both times he wants to know the same.
class PanelPopupEnergyInfo : public PopUpBase {
public:
    static void Open(eEnergyMode energy = eEnergyMode::DEFAULT);
    HANDLER(OnButton_Free);  // for a film
    HANDLER(OnButton_Other);

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelUse);
    WIDGET(SceneObject, objLevel);
    WIDGET(UISprite, spriteEnergy);
    WIDGET(SceneObject, buttonOther);
    WIDGET(UISprite, spriteOther);
    WIDGET(UILabel, labelOther);
    WIDGET(UIProgressBar, barDefaultEnergy);
    WIDGET(UILabel, LabelDefaultEnergyCount);
    WIDGET(UILabel, labelDefaultTimer);
    WIDGET(UIGrid, gridRefills);
    WIDGET(PanelMenuEnergyObject, unitObj);
    WIDGET(PanelMenuEnergyObject, maxObj);
    WIDGET(SceneObject, adObj);
    WIDGET(UILabel, lableFreeEnergy);
    WIDGET(UILabel, labelNone);
    void CompleteEnablePanel() override;

    void ShowPopup();
    void Refilled();
    int FreeUnits(bool full) const;  // that a film brings now
    eEnergyMode Other() const;
    Routine DelayedUpdateEnergy();
    eEnergyMode _energy{};
};
