#pragma once
#include "core/CharacterTypes.h"
#include "core/Currency.h"
#include "player/items/ItemInfo.h"
#include "ui/PopUpBase.h"

enum class eEnergyRefillsTypes : int;

// One kind of energy refill. The player uses owned refills or, without any, buys some.
class PanelMenuEnergyObject : public engine::UIView {
public:
    // Shows the row and returns true if the player owns such a refill or can buy it. A full refill isn't sold if single
    // units cost no more.
    bool EnableItem(eEnergyRefillsTypes type, eEnergyMode energy, Callback<> changed);
    HANDLER(OnButton_Select);
    HANDLER(OnButton_Add) { SetCount(_count + 1); }
    HANDLER(OnButton_Subtract) { SetCount(_count - 1); }

private:
    WIDGET(UISprite, spriteButton);
    WIDGET(UILabel, labelAmount);
    WIDGET(UILabel, labelOwned);
    WIDGET(UILabel, labelDo);
    WIDGET(UISprite, spriteCost);
    WIDGET(SceneObject, objCount);
    WIDGET(UILabel, labelCount);
    WIDGET(UIWidget, buttonLess);
    WIDGET(UIWidget, buttonMore);

    int Most(const ItemInfo& refill, int held) const;
    int Missing(const ItemInfo& refill) const;
    bool AreUnitsCheaper(const Currency& whole) const;
    void SetCount(int count);
    eEnergyRefillsTypes _type{};
    eEnergyMode _energy{};
    int _count = 1;
    Callback<> _changed;
};

// How much energy the player has, when the next unit comes, and which refills can be used or bought.
class PanelPopupEnergyInfo : public PopUpBase {
public:
    static void Open(eEnergyMode energy = eEnergyMode::DEFAULT);
    HANDLER(OnButton_Free);  // gives energy for watching a film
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
    int FreeUnits(bool full) const;  // units of energy for watching a film now
    eEnergyMode Other() const;
    Routine DelayedUpdateEnergy();
    eEnergyMode _energy{};
};
