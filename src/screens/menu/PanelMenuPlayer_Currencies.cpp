#include <algorithm>
#include <cmath>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "engine/base/Text.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"
#include "hub/GameManager.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/EconomyEvents.h"
#include "player/items/OwnedItem.h"
#include "player/items/RewardAnalyser.h"
#include "player/store/StoreDataItem.h"
#include "player/store/StoreDataManager.h"
#include "screens/menu/PanelMenuPlayer.h"
#include "ui/PopUpBase.h"
#include "ui/UISounds.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelMenuObjectivesEvents.h"

std::optional<Currencies> PanelMenuPlayer::lastSeen;
[[maybe_unused]] static const bool barResets = (engine::OnReset(&PanelMenuPlayer::Reset), true);

void PanelMenuPlayer::Reset() { lastSeen.reset(); }

void PanelMenuPlayer::ListenToMoney() {
    OnCurrencyToggleEvent.Add(this, [this](eCurrency currency, int amount) {
        if (Currencies::Has(currency)) OnCurrencyToggle(currency, amount);
    });
    PlayerWallet::OnCurrencyChangeEvent.Add(this, &PanelMenuPlayer::OnCurrencyChange);
    PlayerWallet::OnLowCurrencyEvent.Add(this, &PanelMenuPlayer::LowCurrencyConverter);
    OnToggleTallyEvent.Add(this, [this](bool tally) {
        displayTally = tally;
        if (tally) CountToBalance(), SetEnergy(inSlot), ShowFace(), ShowLevel();
    });
    OnToggleCurrencyFlyerEvent.Add(this, [this](bool flyer) { displayCurrencyFlyer = flyer; });
    for (auto* event : {&OwnedItem::OnItemCreditEvent, &OwnedItem::OnItemDebitEvent})
        event->Add(this, [this](const ItemInfo& item, int, int) {
            if (item.Item == eItemCategory::BOOSTS) OnCurrencyBadge();
        });
    OnStoreOfferEvent.Add(this, &PanelMenuPlayer::OnStoreOffer);
    OnPriceShownEvent.Add(this, &PanelMenuPlayer::OnPriceShown);
}

UILabel& PanelMenuPlayer::LabelOf(eCurrency currency) const {
    return currency == eCurrency::Gold ? *labelCurrencyHard : *labelCurrencySoft;
}

void PanelMenuPlayer::ShowPurse(eCurrency currency) {
    if (currency != eCurrency::Gold && currency != inSlot) return;
    LabelOf(currency).SetText(FormatText("{0:n0}", std::int64_t(std::floor(Of(currency).shown))));
}

void PanelMenuPlayer::RefreshCurrencies() {
    for (eCurrency currency : Currencies::All) {
        Purse& purse = Of(currency);
        purse.total = lastSeen ? (*lastSeen)[currency] : PlayerData::Instance->m_wallet->Balance(currency);
        purse.shown = double(purse.total);
        ShowPurse(currency);
    }
}

// After a fight: waits until the rewards have been shown, and then counts to the new amounts.
Routine PanelMenuPlayer::DelayedCountFromLastSeen() {
    const double latest = Time::Unscaled() + 5;
    while (RewardAnalyser::IsCached() && Time::Unscaled() < latest) co_await NextFrame();
    while (PopupManager::Instance->TellsOfGains()) co_await NextFrame();
    if (std::exchange(lastSeen, {})) CountToBalance();
}

void PanelMenuPlayer::CountToBalance() {
    bool slot = false;
    for (eCurrency currency : Currencies::All) {
        Purse& purse = Of(currency);
        purse.total = PlayerData::Instance->m_wallet->Balance(currency);
        if (purse.shown == double(purse.total)) continue;
        if (currency == eCurrency::Gold || !std::exchange(slot, true)) {
            OnCurrencyToggle(currency, 0);
            continue;
        }
        StopRoutine(fmt::format("Tally{}", NameOf(currency)));  // a running animation would end at the old amount
        purse.shown = double(purse.total);
        ShowPurse(currency);
    }
}

void PanelMenuPlayer::HoldDisplay(eCurrency currency) {
    if (currency == eCurrency::Gold || (priced != eCurrency::None && currency != priced)) return;
    if (inSlot != currency) ToggleDisplay(currency, 0);
    togglePaused = true;
}

void PanelMenuPlayer::OnPriceShown(eCurrency currency) {
    priced = Currencies::Has(currency) && currency != eCurrency::Gold ? currency : eCurrency::None;
    if (priced != eCurrency::None && inSlot != priced) ToggleDisplay(priced, 0);
}

void PanelMenuPlayer::OnCurrencyToggle(eCurrency currency, int amt) {
    HoldDisplay(currency);
    auto pop = [](UIWidget& widget) {
        widget.transform().SetLocalScale(glm::vec3(1.35f));
        TweenScale::Begin(&widget.Object(), 0.125f, 1);
    };
    pop(LabelOf(currency));
    pop(currency == eCurrency::Gold ? *spriteCurrencyHard : *spriteCurrencySoft);
    // Never shows more than the player has, because the shown total may already include `amt`.
    std::int64_t balance = PlayerData::Instance->m_wallet->Balance(currency);
    Of(currency).total = std::min(Of(currency).total + amt, balance);
    StartTally(currency);
}

void PanelMenuPlayer::OnCurrencyChange(eCurrency currency, std::int64_t total, int add) {
    if (lastSeen) return;  // after a fight the bar first shows the amounts from before it, and counts on later
    bool flyer = displayCurrencyFlyer && (currency == eCurrency::Cash || currency == eCurrency::Gold);
    if (displayTally) Of(currency).total = total;
    if (flyer) {
        Of(currency).flies += add;
        RestartRoutine(fmt::format("Flyer{}", NameOf(currency)), DelayedFlyer(currency, Of(currency).flies));
    } else if (displayTally) {
        HoldDisplay(currency);
        StartTally(currency);
    }
}

void PanelMenuPlayer::StartTally(eCurrency currency) {
    if (!Object().IsActiveInScene()) return;
    RestartRoutine(fmt::format("Tally{}", NameOf(currency)), DelayedTallyCurrency(currency));
}

Routine PanelMenuPlayer::DelayedTallyCurrency(eCurrency currency) {
    Purse& it = Of(currency);
    const double total = double(it.total), rate = (total - it.shown) / TIME_TALLY;
    const CountingSound sound;
    while (it.shown != total) {
        double next = it.shown + rate * Time::UnscaledDelta();
        it.shown = rate > 0 ? std::min(next, total) : std::max(next, total);
        ShowPurse(currency);
        co_await NextFrame();
    }
    if (currency != eCurrency::Gold) togglePaused = false;
}

Routine PanelMenuPlayer::DelayedFlyer(eCurrency currency, std::int64_t amount) {
    (currency == eCurrency::Cash ? labelCashTween : labelGoldTween)
        ->SetText(FormatText(amount < 0 ? "{0}" : "+{0}", amount));
    co_await Fly(currency == eCurrency::Cash ? objCashTween : objGoldTween, 0.5f, 0.75f);
    togglePaused = displayCurrencyFlyer = false, Of(currency).flies = 0;
    if (!displayTally) co_return;
    HoldDisplay(currency);
    StartTally(currency);
}

void PanelMenuPlayer::LowCurrencyConverter(eCurrency currency, int amount, std::int64_t delta, const std::string& sink,
                                           const PlayerWallet::WalletUpdateCallback& callback,
                                           const PlayerWallet::Details& details) {
    PanelConnectingEvents::OnHideConnectEvent();
    if (currency == eCurrency::Cash) return OfferExchange(amount, delta, sink, callback, details);
    if (callback) callback(false);
    if (currency == eCurrency::Gold) return AskForGold("k_POP_ST_ERROR_GOLD");
    if (!Currencies::Has(currency)) return;
    const std::string name = ToUpper(NameOf(currency)), own = "k_POP_ST_ERROR_" + name;
    const std::string title = Localization::Has(own) ? own : "k_POP_ST_ERROR_FUNDS";
    PopupManager::Ask("PanelPopupOk", "", {.title = Localize(title), .body = Localize("k_SHORT_OF_" + name)},
                      {this, [](const std::string&, PopupButtonClick, PopUpBase* popup) {
                           if (popup) popup->ClosePopup(true);
                       }});
}

static bool IsGoldForSale() {
    if (!StoreDataManager::Instance) return false;
    auto gold = StoreDataManager::Instance->GetStoreDataItem(eCurrency::Gold);
    return gold && gold->GetItemValid() && gold->GetItemCost(false).Type == eCurrency::InApp;
}

// Offers to show where gold is sold, or else where it can be earned.
void PanelMenuPlayer::AskForGold(const char* title) {
    PopupManager::Ask("PanelPopupYesNo", "GOLD",
                      {.title = Localize(title),
                       .body = Localize(IsGoldForSale() ? "k_GOLD_BUY_STORE" : "k_GOLD_BUY"),
                       .closeButton = true,
                       .inFront = true},
                      {this, &PanelMenuPlayer::OnPopupStore});
}

// Offers to buy the missing cash with gold, and then makes the payment.
void PanelMenuPlayer::OfferExchange(int amount, std::int64_t delta, const std::string& sink,
                                    const PlayerWallet::WalletUpdateCallback& callback,
                                    const PlayerWallet::Details& details) {
    int gold = int(PlayerData::Instance->m_wallet->GetGoldAmount(delta, eCurrency::Cash));
    auto answer = [=, this](const std::string&, PopupButtonClick button, PopUpBase* popup) {
        PlayerWallet& wallet = *PlayerData::Instance->m_wallet;
        bool agreed = button == PopupButtonClick::RightButtonClick;
        if (agreed && !wallet.isValidAmount(eCurrency::Gold, gold)) {
            LowCurrencyConverter(eCurrency::Gold, gold, gold - wallet.Gold(), sink, callback, details);
        } else {
            bool possible = wallet.Cash() + delta >= amount && wallet.GetCanCredit(eCurrency::Cash, int(delta));
            bool paid = agreed && possible && wallet.AttemptDebit(eCurrency::Gold, gold, "LowCurrencyConverterGold") &&
                        wallet.AttemptCredit(eCurrency::Cash, int(delta));
            if (paid) {
                EconomyEvents::OnMoneyExchanged(eCurrency::Gold, gold, eCurrency::Cash, int(delta));
                paid = wallet.AttemptDebit(eCurrency::Cash, amount, sink, {}, details);
                UISounds::Play("Purchased");
            }
            if (callback) callback(paid);
        }
        if (popup && button != PopupButtonClick::CloseButtonClick) popup->ClosePopup(true);
    };
    PopupManager::Ask("PanelPopupYesNo", "CASH",
                      {.title = ToUpper(Localize("k_POP_ST_ERROR_BALANCE")),
                       .body = Localize("k_POPUP_CURRENCY_CONVERSION_ALERT", delta, Localize("k_CURRENCY_CASH"), gold),
                       .closeButton = true,
                       .tellsBackKey = true,
                       .inFront = true},
                      {this, answer});
}

void PanelMenuPlayer::OnPopupStore(const std::string&, PopupButtonClick button, PopUpBase* popup) {
    if (button == PopupButtonClick::CloseButtonClick) return;
    if (popup) popup->ClosePopup(true);
    if (button != PopupButtonClick::RightButtonClick) return;
    PopupManager::Instance->CloseSeen();  // closes the popup with the unpaid price, which would cover the page
    if (IsGoldForSale())
        UIManager::Instance->ShowStoreCategory(eItemCategory::CURRENCY, Number(eCurrency::Gold), false);
    else UIManager::Instance->ShowObjectives(eObjectivesState::ACHIEVEMENTS);
}

void PanelMenuPlayer::OnCurrencyBadge() {
    int count = PlayerData::Instance->m_PlayerInventory->GetOwnedCurrencyBoostCount();
    labelCurrencyBadge->SetNumber(count);
    objCurrencyBadge->SetActive(count > 0);
}

void PanelMenuPlayer::OnStoreOffer(bool offer) {
    // The offer's button only has room on the home page, since other screens have tabs there.
    bool hasRoom = UIManager::StateMenu() == UIManager::MenuState::HOME;
    if (offer == offerActive || (offer && (_offerTapped || !hasRoom))) return;
    offerActive = offer;
    SceneObject* object = &objOffer->Object();
    if (offer) object->SetActive(true), object->transform.SetLocalScale(glm::vec3(0.1f));
    TweenScale::Begin(object, offer ? 0.5f : 0.25f, offer ? 1 : 0.1f)->With(offer ? Ease::Back : Ease::InOut);
    TweenAlpha::Begin(object, 0.25f, offer ? 1 : 0)->Then(this, [this, offer] {
        if (!offer) SetActive(objOffer, false);
    });
}
