#include "screens/alliance/treasury/PanelPopupAllianceBoosts.h"

#include <algorithm>

#include "alliance/economy/AllianceBoostManager.h"
#include "alliance/economy/AllianceWallet.h"
#include "config/Localization.h"
#include "core/BoostTypes.h"
#include "core/ItemCategory.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "online/clan/QV_ClanWallet.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/items/Boosts.h"
#include "player/items/Warehouse.h"
#include "screens/alliance/AllianceActions.h"
#include "screens/alliance/treasury/TreasuryNotice.h"
#include "screens/items/ItemLook.h"
#include "ui/TileList.h"
#include "ui/events/PanelConnectingEvents.h"

LAYOUT_CLASS(PanelPopupAllianceBoostObject);
LAYOUT_CLASS(PanelPopupAllianceBoosts);

static ItemInfo LookOf(eAllianceBoostID boost) {
    return {eItemCategory::BOOSTS, Number(AllianceBoostCollection::OwnAlike(boost))};
}
static ItemInfo LookOf(const AllianceBoostBase& boost) { return LookOf(boost.m_eAllianceBoostID); }

static bool IsTooDear(const AllianceBoostBase& boost) {
    return AllianceWallet::GetInsufficientCurrency({AllianceBoostManager::PriceOf(boost)}) != eCurrency::None;
}
static void TellOfPrice(const AllianceBoostBase& boost) {
    PopupManager::TellNow(ItemLook::GetTitle(LookOf(boost)), Localize("k_ALLIANCE_BOOST_TOO_DEAR"));
}

void PanelPopupAllianceBoostObject::EnableBoost(Ptr<AllianceBoostBase> boost) {
    _boost = boost;
    ItemInfo look = LookOf(*boost);
    spriteIcon->SetSprite(ItemLook::GetIcon(look));
    spriteIcon->SetColor(ItemLook::GetIconColor(look));
    labelName->SetText(ItemLook::GetTitle(look));
    labelEffect->SetText(Localize("k_ALLIANCE_BOOST_EFFECT", int(boost->m_Param1), int(boost->m_ActiveDuration) / 60));
    Currency price = AllianceBoostManager::PriceOf(*boost);
    labelCost->SetNumber(int(price.Amount));
    spriteCost->SetSprite(ItemLook::GetCurrencyIcon(price.Type, true));
    Refresh();
}

void PanelPopupAllianceBoostObject::Refresh() {
    auto active = AllianceBoostManager::Boosts();
    auto own = std::ranges::find(active, _boost->m_eAllianceBoostID, &AllianceBoostItem::m_Boost);
    bool isActive = own != active.end();
    spriteBkg->SetSprite(isActive ? "ButtonBlue" : "ButtonMetalBlack");
    objActive->SetActive(isActive);
    if (isActive) labelTimer->SetText(QVAsyncTimer::FormattedTime(own->TimeRemaining()));
    buttonBuy->Object().SetActive(!isActive);
    buttonBuy->SetAlpha(AllianceWallet::MaySpend() && !IsTooDear(*_boost) ? 1 : 0.5f);
}

void PanelPopupAllianceBoostObject::OnButton_Buy() {
    if (!AllianceWallet::MaySpend())
        return PopupManager::TellNow(ItemLook::GetTitle(LookOf(*_boost)), Localize("k_ALLIANCE_BOOST_LEADERS"));
    if (IsTooDear(*_boost)) return TellOfPrice(*_boost);
    const Currency price = AllianceBoostManager::PriceOf(*_boost);
    const auto ended = AllianceBoostManager::EndedBy(*_boost);
    std::string body;
    auto title = [&](std::size_t i) { return ItemLook::GetTitle(LookOf(ended[i].m_Boost)); };
    if (ended.size() == 1) body = Localize("k_WARNING_BOOST_REPLACE_1", title(0)) + " ";
    if (ended.size() > 1) body = Localize("k_WARNING_BOOST_REPLACE_2", title(0), title(1)) + " ";
    body += Localize("k_ALLIANCE_BOOST_ASK", FormatText("{0:n0} {1}", price.Amount, ItemLook::GetTitle(price.Type)));
    PopupManager::Ask("PanelPopupYesNo", "BuyBoost",
                      {.title = ItemLook::GetTitle(LookOf(*_boost)), .body = body, .inFront = true},
                      OnYes({this, [this, ended] { Buy(ended); }}));
}

void PanelPopupAllianceBoostObject::Buy(const AllianceBoostManager::Items& ended) {
    PanelConnectingEvents::ShowWaiting();
    AllianceBoostManager::BuyBoost(*_boost, ended, [boost = _boost](ClanChange::Outcome outcome) {
        PanelConnectingEvents::OnHideConnectEvent();
        // A lost connection is reported elsewhere.
        if (outcome == ClanChange::Written || outcome == ClanChange::Lost) return;
        if (outcome == ClanChange::Unneeded)
            PopupManager::TellNow(ItemLook::GetTitle(LookOf(*boost)), Localize("k_ALLIANCE_BOOST_QUICKER"));
        else if (IsTooDear(*boost)) TellOfPrice(*boost);  // the alliance has just paid for something else
        else PopupManager::TellNow(Localize("k_POP_ERROR_HEADER"), Localize("k_ALLIANCE_BOOST_FAILED"));
    });
}

void PanelPopupAllianceBoosts::Open() {
    auto& popup = PopupManager::Open<PanelPopupAllianceBoosts>();
    AllianceActions::CloseWithAlliance(popup);
    auto boosts = Warehouse::Instance().AllianceBoostMasterCollection->m_AllianceBoostList;
    StableSort(boosts, {}, [](auto& boost) { return boost->m_Order; });
    ShowTiles(popup.boostObjects, *popup.gridBoosts, boosts.size(),
              [&](auto& tile, std::size_t i) { tile.EnableBoost(boosts[i]); });
    AllianceBoostManager::OnMultiplierChanged.Add(&popup, &PanelPopupAllianceBoosts::Refresh);
    QV_ClanWallet::OnClanWalletUpdatedEvent.Add(&popup, &PanelPopupAllianceBoosts::Refresh);
    popup.Filled();
}

void PanelPopupAllianceBoosts::Appear() { RestartRoutine("DelayedUpdateBoosts", DelayedUpdateBoosts()); }

void PanelPopupAllianceBoosts::Refresh() {
    labelWho->SetKey(AllianceWallet::MaySpend() ? "k_ALLIANCE_BOOST_WHAT" : "k_ALLIANCE_BOOST_LEADERS");
    labelBalance->SetText(FormatText("{0:N0}", AllianceWallet::Balance(eCurrency::Mettle)));
    for (auto& tile : boostObjects) tile->Refresh();
}

Routine PanelPopupAllianceBoosts::DelayedUpdateBoosts() {
    for (;;) {
        Refresh();
        co_await RealSeconds(1);
    }
}
