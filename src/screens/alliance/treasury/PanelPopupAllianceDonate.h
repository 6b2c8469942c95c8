#pragma once
#include "alliance/economy/AllianceParcels.h"
#include "ui/PopUpBase.h"

class DonationAmountObject : public engine::UIView {
public:
    void Show(eCurrency currency, int limit, int least);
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
    bool _wasHeld = false;  // a button was held, so its release doesn't count as a press
};

// The player gives money to the alliance's treasury.
class PanelPopupAllianceDonate : public PopUpBase {
public:
    static void Open(eCurrency currency);
    HANDLER(OnButton_Donate);

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(DonationAmountObject, row1);  // money in the currency that the treasury gets
    WIDGET(DonationAmountObject, row2);  // gold, which is exchanged for the treasury's currency
    WIDGET(UILabel, labelRate);
    WIDGET(UISprite, spriteTotal);
    WIDGET(UILabel, labelTotal);
    WIDGET(UILabel, labelLoyalty);
    WIDGET(UILabel, labelNext);  // how much more the player must give for the next loyalty point
    WIDGET(UIWidget, buttonDonate);

    void ShowPopup(eCurrency currency);
    void UpdateDonationValue();
    static void Thank(AllianceParcels::Outcome outcome, const Currency& given);
    eCurrency _currency = eCurrency::None;
};
