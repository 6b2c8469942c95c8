#include "screens/alliance/treasury/PanelMenuAllianceTreasury.h"

#include "alliance/AllianceManager.h"
#include "alliance/economy/AllianceBoostManager.h"
#include "alliance/economy/AllianceWallet.h"
#include "alliance/economy/MemberDonationStats.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/base/Text.h"
#include "hub/AsyncGameManager.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanWalletCalls.h"
#include "online/clan/QV_Clan.h"
#include "platform/internet/QVAsyncTimer.h"
#include "progression/PlayerProfileData.h"
#include "screens/alliance/MemberName.h"
#include "screens/alliance/treasury/PanelPopupAllianceBoosts.h"
#include "screens/alliance/treasury/PanelPopupAllianceDonate.h"
#include "screens/alliance/treasury/PanelPopupAllianceStore.h"
#include "screens/alliance/treasury/PanelPopupMultiplier.h"
#include "screens/items/ItemLook.h"
#include "ui/TileList.h"

LAYOUT_CLASS(TreasuryCurrencyObject);
LAYOUT_CLASS(TreasuryDetailDonorItem);
LAYOUT_CLASS(PanelMenuAllianceTreasury);

static constexpr eCurrency Given[] = {eCurrency::Cash, eCurrency::Mettle, eCurrency::MatchChips};

void TreasuryCurrencyObject::Show(eCurrency currency, const MemberDonationStats& week) {
    _currency = currency;
    spriteIcon->SetSprite(ItemLook::GetCurrencyIcon(currency, false));
    labelCurrency->SetText(ItemLook::GetTitle(currency));
    labelBalance->SetText(FormatText("{0:N0}", AllianceWallet::Balance(currency)));
    std::int64_t spent = week.spent[currency];
    std::string change = Localize("k_TREASURY_GIVEN", FormatText("{0:N0}", week.given[currency]));
    if (spent > 0) change += "\n" + Localize("k_TREASURY_SPENT", FormatText("{0:N0}", spent));
    labelWeek->SetText(change);
}
void TreasuryCurrencyObject::OnButton_Donate() { PanelPopupAllianceDonate::Open(_currency); }

void TreasuryDetailDonorItem::EnableDonorMember(const WalletDonation& donation, int rank) {
    Object().SetActive(true);
    spriteBkg->SetSprite(QV_SignedIn::IsMatched(donation.userName, QV_SignedIn::userName) ? "ButtonBlue"
                                                                                          : "ButtonMetalBlack");
    labelRank->SetNumber(rank);
    labelName->SetText(MemberName(donation.userName));
    for (std::size_t i = 0; i < labelsAmount.size() && i < std::size(Given); ++i) {
        std::int64_t amount = donation.m_Credit[Given[i]];
        labelsAmount[i]->SetText(amount > 0 ? FormatText("{0:N0}", amount) : "-");
    }
}

void PanelMenuAllianceTreasury::PrepareEnablePanel(bool) { RestartRoutine("DelayedFollow", DelayedFollow()); }
void PanelMenuAllianceTreasury::RegisterListeners() {
    AllianceBoostManager::OnMultiplierChanged.Add(this, &PanelMenuAllianceTreasury::ShowMultiplier);
}
void PanelMenuAllianceTreasury::UnRegisterListeners() { AllianceBoostManager::OnMultiplierChanged.RemoveAll(this); }

Routine PanelMenuAllianceTreasury::DelayedFollow() {
    constexpr int SecondsBetweenCalls = 4;
    for (int seconds = 0;; ++seconds, co_await Seconds(1)) {
        Refresh();
        if (seconds % SecondsBetweenCalls || !AllianceManager::IsInAlliance()) continue;
        AskService(GetClanWallet{QV_SignedIn::ClanId()});
        AskService(GetClanSavedData::Own());
    }
}

void PanelMenuAllianceTreasury::Refresh() {
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    if (!clan) return;
    MemberDonationStats week = MemberDonationStats::Of(*clan);
    for (std::size_t i = 0; i < currencies.size() && i < std::size(Given); ++i) currencies[i]->Show(Given[i], week);
    labelWeekEnd->SetText(
        Localize("k_TREASURY_WEEK_END",
                 QVAsyncTimer::FormattedTime(MemberDonationStats::WeekEndTimeStamp() - GameClock::Seconds())));
    labelOwnLoyalty->SetText(FormatText("{0:N0}", PlayerProfileData::Mine->allianceLoyaltyEarnedForAlliance));
    const auto& donors = week.m_MemberDonationList;
    ShowTiles(donorMemberObjects, *donorGrid, donors.size(),
              [&](auto& row, std::size_t i) { row.EnableDonorMember(donors[i], int(i) + 1); });
    objNoDonors->SetActive(donors.empty());
    donorScrollView->InvalidateBounds();
    donorScrollView->UpdatePosition();
    ShowMultiplier();
}

void PanelMenuAllianceTreasury::ShowMultiplier() {
    labelMultiplier->SetText(AllianceBoostManager::ShownMultiplier());
    std::size_t active = AllianceBoostManager::Active().size(), waiting = AllianceBoostManager::Waiting().size();
    labelMultiplierInfo->SetText(active + waiting ? Localize("k_MULTIPLIER_COUNT", active, waiting)
                                                  : Localize("k_MULTIPLIER_WHAT"));
}
void PanelMenuAllianceTreasury::OnButton_Multipliers() { PanelPopupMultiplier::Open(); }
void PanelMenuAllianceTreasury::OnButton_Boosts() { PanelPopupAllianceBoosts::Open(); }
void PanelMenuAllianceTreasury::OnButton_Store() { PanelPopupAllianceStore::Open(); }
