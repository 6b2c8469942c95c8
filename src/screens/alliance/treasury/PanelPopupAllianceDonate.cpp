#include "screens/alliance/treasury/PanelPopupAllianceDonate.h"

#include <algorithm>
#include <cmath>

#include "alliance/economy/AllianceGifts.h"
#include "alliance/economy/AllianceWallet.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanMemberCalls.h"
#include "player/PlayerData.h"
#include "player/items/PlayerWallet.h"
#include "screens/alliance/AllianceActions.h"
#include "screens/items/ItemLook.h"
#include "ui/AmountSteps.h"
#include "ui/events/PanelConnectingEvents.h"

LAYOUT_CLASS(DonationAmountObject);
LAYOUT_CLASS(PanelPopupAllianceDonate);

// A round step, so that the slider has at most 25 steps.
static int StepTo(int most, int step) {
    for (int factor = 0; step * 25 < most; ++factor) step = factor % 3 == 1 ? step / 2 * 5 : step * 2;
    return step;
}

void DonationAmountObject::Show(eCurrency currency, int limit, int least) {
    _currency = currency, _limit = std::max(0, limit), _least = std::max(1, least);
    spriteIcon->SetSprite(ItemLook::GetCurrencyIcon(currency, false));
    CountOwned();
    PlayerWallet::OnCurrencyChangeEvent.RemoveAll(this);
    PlayerWallet::OnCurrencyChangeEvent.Add(this, [this](eCurrency changed, std::int64_t, int) {
        if (changed == _currency) CountOwned(), Set(_value);
    });
    slider->OnChange.RemoveAll(this);
    for (auto [button, way] : {std::pair(&buttonLess, -1), std::pair(&buttonMore, 1)}) {
        auto& pressed = (*button)->Object().GetOrAdd<UICollider>()->OnPress;
        pressed.RemoveAll(this);
        pressed.Add(this, [this, way](bool down) {
            StopRoutine("Hold"), _wasHeld = _wasHeld && !down;
            if (down) StartRoutine("Hold", Hold(way));
        });
    }
    Set(0);
    slider->OnChange.Add(this, [this](float part) {
        int value = int(std::lround(part * float(_most) / float(_step))) * _step;
        Set(part >= 1 ? _most : value);
    });
}
void DonationAmountObject::CountOwned() {
    std::int64_t owned = PlayerData::Instance->m_wallet->Balance(_currency);
    _most = int(std::min<std::int64_t>(owned, _limit)), _step = StepTo(_most, _least);
    ItemInfo money(_currency);
    const char* text = owned > _limit ? "k_TREASURY_OWNED_MORE" : "k_TREASURY_OWNED";
    labelOwned->SetText(owned > 0 ? Localize(text, FormatText("{0:N0}", owned), FormatText("{0:N0}", _limit))
                                  : Localize("k_TREASURY_OWNED_NONE", ItemLook::GetSource(money)));
}
void DonationAmountObject::Set(int value) {
    _value = std::clamp(value, 0, _most);
    labelValue->SetText(FormatText("{0:N0}", _value));
    slider->SetValue(_most > 0 ? float(_value) / float(_most) : 0, false);
    ShowSteps(*buttonLess, *buttonMore, _value, 0, _most);
    OnChanged();
}

// Changes the amount by its smallest step, when a button is pressed. The slider uses larger, round steps.
void DonationAmountObject::Press(int way) {
    if (!std::exchange(_wasHeld, false)) Set(_value + way * _least);
}
Routine DonationAmountObject::Hold(int way) {
    co_await RealSeconds(0.4);
    _wasHeld = true;
    for (int steps = 1, stride = _least;; ++steps, co_await RealSeconds(0.1)) {
        Set(_value + way * stride);
        if (steps % 5 == 0) stride = std::min(2 * stride, _step);
    }
}

void PanelPopupAllianceDonate::Open(eCurrency currency) {
    PopupManager::Open<PanelPopupAllianceDonate>().ShowPopup(currency);
}

void PanelPopupAllianceDonate::ShowPopup(eCurrency currency) {
    _currency = currency;
    const TREASURY& rules = GameVariables::Instance().Treasury;
    std::string name = ItemLook::GetTitle(currency);
    labelTitle->SetText(ToUpper(Localize("k_TREASURY_GIVE_TITLE", name)));
    labelRate->SetText(Localize("k_TREASURY_RATE", FormatText("{0:N0}", AllianceGifts::Total(currency, 0, 1)), name));
    spriteTotal->SetSprite(ItemLook::GetCurrencyIcon(currency, false));
    row1->Show(currency, rules.OneTimeDonationLimit, rules.DonationStepLimit);
    row2->Show(eCurrency::Gold, rules.OneTimeDonationLimitInGold, rules.DonationStepLimitInGold);
    row1->OnChanged.Add(this, &PanelPopupAllianceDonate::UpdateDonationValue);
    row2->OnChanged.Add(this, &PanelPopupAllianceDonate::UpdateDonationValue);
    UpdateDonationValue();
    AllianceActions::CloseWithAlliance(*this);
}

void PanelPopupAllianceDonate::UpdateDonationValue() {
    int own = row1->Value(), gold = row2->Value();
    std::int64_t total = AllianceGifts::Total(_currency, own, gold);
    labelTotal->SetText(FormatText("{0:N0}", total));
    labelLoyalty->SetText(FormatText("+{0:N0}", AllianceGifts::Loyalty(_currency, own, gold)));
    labelNext->SetText(Localize("k_TREASURY_NEXT", AllianceGifts::MissingForMore(_currency, own, gold)));
    buttonDonate->SetAlpha(total > 0 ? 1 : 0.5f);
    enterShowsPrice = total > 0;
}

void PanelPopupAllianceDonate::OnButton_Donate() {
    std::int64_t total = AllianceGifts::Total(_currency, row1->Value(), row2->Value());
    if (total < 1) return;
    PanelConnectingEvents::ShowWaiting();
    bool isSent = AllianceGifts::Donate(
        _currency, row1->Value(), row2->Value(),
        [money = Currency(_currency, double(total))](AllianceParcels::Outcome outcome) { Thank(outcome, money); });
    if (isSent) return ClosePopup(true);
    PanelConnectingEvents::OnHideConnectEvent();
    const std::int64_t room = AllianceGifts::Room(_currency);
    PopupManager::TellNow(Localize("k_TREASURY"), room > 0 ? Localize("k_TREASURY_ROOM", FormatText("{0:N0}", room))
                                                           : Localize("k_TREASURY_FULL"));
    for (auto* row : {row1.Get(), row2.Get()}) row->Set(0);
}

void PanelPopupAllianceDonate::Thank(AllianceParcels::Outcome outcome, const Currency& given) {
    PanelConnectingEvents::OnHideConnectEvent();
    // The money may have been refused because the player is no longer a member, so the members are loaded again.
    if (outcome == AllianceParcels::Refused) AskService(GetClanMembers{QV_SignedIn::ClanId()});
    const char* key = outcome == AllianceParcels::Arrived   ? "k_TREASURY_THANKS"
                      : outcome == AllianceParcels::Refused ? "k_TREASURY_REFUSED"
                                                            : "k_TREASURY_ON_ITS_WAY";
    PopupManager::TellNow(Localize("k_TREASURY"),
                          Localize(key, FormatText("{0:N0}", given.Amount) + " " + ItemLook::GetTitle(given.Type),
                                   FormatText("{0:N0}", AllianceWallet::Balance(given.Type))));
}
