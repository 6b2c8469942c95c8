#pragma once
#include <vector>

#include "core/Currency.h"
#include "ui/PanelBase.h"

struct MemberDonationStats;
struct WalletDonation;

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

class TreasuryDetailDonorItem : public engine::UIView {
public:
    void EnableDonorMember(const WalletDonation& donation, int rank);

protected:
    WIDGET(UISprite, spriteBkg);
    WIDGET(UILabel, labelRank);
    WIDGET(UILabel, labelName);
    WIDGETS(UILabel, labelsAmount);  // what the member has given: cash, mettle, match chips
};

// The alliance's treasury: its money, the members who have given it, and the multipliers of the alliance's points.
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
