#pragma once
#include <vector>

#include "core/Currency.h"
#include "ui/PanelBase.h"

struct MemberDonationStats;
struct WalletDonation;

// One kind of money in the treasury, and the way to add to it.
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

// What a member has given this week: all kinds of it in one row, so that no second list with details is needed.
class TreasuryDetailDonorItem : public engine::UIView {
public:
    void EnableDonorMember(const WalletDonation& donation, int rank);

protected:
    WIDGET(UISprite, spriteBkg);
    WIDGET(UILabel, labelRank);
    WIDGET(UILabel, labelName);
    WIDGETS(UILabel, labelsAmount);  // cash, mettle, match chips
};

// The treasury of the player's alliance: what it holds, who gave it, and what multiplies the alliance's points.
// How much of it the player has himself he reads where he gives some.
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
