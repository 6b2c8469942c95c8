#pragma once
#include "progression/alliance/economy/AllianceParcels.h"
#include "ui/PopUpBase.h"

// Chooses an amount of the player's money: by sliding, or step by step.
class DonationAmountObject : public engine::UIView {
public:
    void Show(eCurrency currency, int limit, int least);  // nothing is chosen
    int Value() const { return _value; }
    void Set(int value);
    Event<> OnChanged;

    HANDLER(OnButton_Decrement) { Press(-1); }
    HANDLER(OnButton_Increment) { Press(1); }

private:
    WIDGET(UISprite, spriteIcon);
    WIDGET(UILabel, labelOwned);
    WIDGET(UILabel, labelValue);
    WIDGET(UIProgressBar, slider);
    WIDGET(UIWidget, buttonLess);
    WIDGET(UIWidget, buttonMore);

    void CountOwned();
    void Press(int way);
    Routine Hold(int way);
    eCurrency _currency = eCurrency::None;
    int _limit = 0, _value = 0, _most = 0, _step = 1, _least = 1;
    bool _wasHeld = false;  // the release is no press of its own
};

// The player gives money to his alliance's treasury, also some that he buys for gold.
class PanelPopupAllianceDonate : public PopUpBase {
public:
    static void Open(eCurrency currency);
    HANDLER(OnButton_Donate);

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(DonationAmountObject, row1);  // of that money
    WIDGET(DonationAmountObject, row2);  // of gold
    WIDGET(UILabel, labelRate);
    WIDGET(UISprite, spriteTotal);
    WIDGET(UILabel, labelTotal);
    WIDGET(UILabel, labelLoyalty);
    WIDGET(UILabel, labelNext);  // what the next loyalty takes
    WIDGET(UIWidget, buttonDonate);

    void ShowPopup(eCurrency currency);
    void UpdateDonationValue();
    static void Thank(AllianceParcels::Outcome outcome, const Currency& given);
    eCurrency _currency = eCurrency::None;
};
