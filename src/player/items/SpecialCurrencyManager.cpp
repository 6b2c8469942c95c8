#include "player/items/SpecialCurrencyManager.h"

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "core/TextRecord.h"
#include "player/items/PlayerWallet.h"
#include "ui/PopupManager.h"

void SpecialCurrencyManager::CheckAndUpdateCurrency() {
    Check(m_special, eCurrency::Special, GameVariables::Instance().m_SpecialCurrency);
}

void SpecialCurrencyManager::CheckAndUpdateCurrency2() {
    Check(m_special2, eCurrency::Special2, GameVariables::Instance().m_Special2Currency);
}

void SpecialCurrencyManager::Check(Slot& slot, eCurrency currency, const SPECIAL_CURRENCY& now) {
    auto follow = [&] {
        slot.currencyId = now.currencyId;
        slot.startTime = now.startTime, slot.endTime = now.endTime;
        slot.conversionRate = now.conversionRate;
        slot.convetCurrency = now.convetCurrency;
        slot.currencyName = now.currencyName;
    };
    std::int64_t time = GameClock::Seconds();
    if (slot.currencyId == now.currencyId) follow();
    if (slot.endTime < time || slot.currencyId < now.currencyId) Convert(slot, currency);
    if (slot.currencyId < now.currencyId) follow();
    slot.isActive = now.startTime <= time && time <= now.endTime;
}

// `name` is a text key, or the name itself.
static std::string NameOfMoney(const std::string& name, eCurrency currency) {
    if (name.empty()) return currency == eCurrency::Special ? Localize("k_EXPIRED_SPECIAL_CURRENCY") : "";
    return Localization::Has(name) ? Localize(name) : name;
}

void SpecialCurrencyManager::Convert(Slot& slot, eCurrency currency) {
    PlayerWallet* wallet = PlayerWallet::Instance;
    std::int64_t balance = wallet ? wallet->Balance(currency) : 0;
    if (balance < 1) return;
    constexpr double most = 2000000000;
    int converted = int(std::min(most, std::ceil(double(slot.conversionRate * float(balance)))));
    wallet->AttemptCredit(slot.convetCurrency, converted);
    wallet->AttemptDebit(currency, int(std::min<std::int64_t>(balance, std::int64_t(most))),
                         std::string(NameOf(currency)) + "Conversion");
    if (converted < 1) return;
    slot.isConverted = true;
    slot.oldAmt = balance, slot.convertedAmt = converted;
    slot.convertedCurrency = slot.convetCurrency;
    slot.convertedName = NameOfMoney(slot.currencyName, currency);
    OnConverted(currency, slot);
}

void SpecialCurrencyManager::ShowPopup(Slot& slot) {
    std::string target = Localize("k_CURRENCY_" + ToUpper(NameOf(slot.convertedCurrency)));
    PopupTexts texts;
    texts.title = Localize("k_SPECIAL_CONVERSION_TITLE", slot.convertedName);
    texts.body = Localize("k_SPECIAL_CONVERSION_DESC", slot.oldAmt, slot.convertedName, slot.convertedAmt, target);
    texts.center = Localize("k_BUTTON_OK");
    PopupManager::Ask("PanelPopupOk", {}, texts);
    slot.isConverted = false;
}

std::string SpecialCurrencyManager::Pack() const {
    return TextRecord::Pack(m_special, "%&") + "$#" + TextRecord::Pack(m_special2, "%&");
}

void SpecialCurrencyManager::LoadData(std::string_view data) {
    const std::size_t end = data.find("$#");
    TextRecord::Load(data.substr(0, end), m_special, "%&");
    if (end != data.npos) TextRecord::Load(data.substr(end + 2), m_special2, "%&");
}
