#pragma once
#include <vector>

#include "core/Currency.h"
#include "ui/PanelBase.h"

struct MemberDonationStats;
struct WalletDonation;

// One kind of money in the treasury, with a button to give some.
class TreasuryCurrencyObject : public engine::UIView {
public:
    void Show(eCurrency currency, const MemberDonationStats& week);
    HANDLER(OnButton_Donate);

private:
    WIDGET(UISprite, spriteIcon);
    WIDGET(UILabel, labelCurrency);
    WIDGET(UILabel, labelBalance);
    WIDGET(UILabel, labelWeek);

    eCurrency _currency = eCurrency::None;
};

// A row with a member and all that he has given this week.
class TreasuryDetailDonorItem : public engine::UIView {
public:
    void EnableDonorMember(const WalletDonation& donation, int rank);

protected:
    WIDGET(UISprite, spriteBkg);
    WIDGET(UILabel, labelRank);
    WIDGET(UILabel, labelName);
    WIDGETS(UILabel, labelsAmount);  // how much the member has given of each money: cash, mettle, match chips
};

// The alliance's treasury: its money, the members who have given it, and the multipliers of the alliance's points. How
// much the player has himself is shown in the popup in which he gives some.
class PanelMenuAllianceTreasury : public PanelBase {
public:
    void Refresh();
    HANDLER(OnButton_Multipliers);
    HANDLER(OnButton_Boosts);
    HANDLER(OnButton_Store);

private:
    WIDGETS(TreasuryCurrencyObject, currencies);
    WIDGET(UILabel, labelMultiplier);
    WIDGET(UILabel, labelMultiplierInfo);
    WIDGET(UILabel, labelWeekEnd);
    WIDGET(UILabel, labelOwnLoyalty);
    WIDGET(UIScrollView, donorScrollView);
    WIDGET(UIGrid, donorGrid);
    WIDGET(SceneObject, objNoDonors);

    void PrepareEnablePanel(bool instant) override;
    void RegisterListeners() override;
    void UnRegisterListeners() override;

    Routine DelayedFollow();
    void ShowMultiplier();
    std::vector<Ref<TreasuryDetailDonorItem>> donorMemberObjects;
};
