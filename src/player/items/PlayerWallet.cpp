#include "player/items/PlayerWallet.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "core/ItemCategory.h"
#include "core/SaveChanges.h"
#include "core/TextRecord.h"
#include "player/QuestCallbackManager.h"
#include "player/items/EconomyEvents.h"
#include "player/items/ServerWallet.h"

Event<eCurrency, int, std::int64_t, const std::string&, const PlayerWallet::WalletUpdateCallback&,
      const PlayerWallet::Details&>
    PlayerWallet::OnLowCurrencyEvent;

static std::int64_t PerGold(eCurrency currency) {
    return GameVariables::Instance().PlayerWallet.Value(fmt::format("GoldTo{}", NameOf(currency)));
}

void PlayerWallet::UpdateGameCurrenciesToServerWallet() const {
    if (server_) server_->Follow(m_Currencies);
}

void PlayerWallet::Initialize() {
    if (!server_) server_ = Make<ServerWallet>();
    for (eCurrency currency : Currencies::All)
        m_Currencies[currency] =
            GameVariables::Instance().PlayerWallet.Value(fmt::format("{}Initial", NameOf(currency)));
}

bool PlayerWallet::AttemptCredit(eCurrency currency, int amount) {
    if (amount < 1 || !Currencies::Has(currency)) return false;
    std::int64_t room = std::max<std::int64_t>(0, GetCurrencyLimit(currency) - Balance(currency));
    int added = int(std::min<std::int64_t>(amount, room));
    m_Currencies[currency] += added;
    withoutRoom_[currency] = amount - added;
    EconomyEvents::OnMoneyMoved(currency, amount);
    Changed(currency, added);
    return true;
}

bool PlayerWallet::AttemptDebit(eCurrency currency, int amount, const std::string& sink,
                                const WalletUpdateCallback& callback, const Details& details) {
    const bool hasBalance = Currencies::Has(currency);
    // A price in eCurrency::Reward is always paid, because it has no balance. So is a price of 0, without an event.
    bool known = hasBalance || amount == 0 || currency == eCurrency::Reward;
    std::int64_t missing = hasBalance && amount > 0 ? amount - Balance(currency) : -std::int64_t(amount);
    if (amount < 0 || !known || (hasBalance && missing > 0)) {
        if (OnLowCurrencyEvent.HasHandlers() && callback)
            OnLowCurrencyEvent(currency, amount, missing, sink, callback, details);
        else callback(false);
        return false;
    }
    if (hasBalance && amount > 0) {
        m_Currencies[currency] -= amount;
        QuestCallbackManager::Instance().m_OnUseItem(eItemCategory::CURRENCY, amount);
    }
    if (amount > 0) EconomyEvents::OnMoneyMoved(currency, -amount);
    if (hasBalance && amount > 0) Changed(currency, -amount);
    callback(true);
    return true;
}

void PlayerWallet::TakeBack(eCurrency currency, int amount) {
    const std::int64_t withoutRoom = Currencies::Has(currency) ? withoutRoom_[currency] : 0;
    AttemptDebit(currency, int(std::max<std::int64_t>(0, amount - withoutRoom)), "");
}

void PlayerWallet::Ensure(eCurrency currency, int amount, const WalletUpdateCallback& isThere) const {
    const std::int64_t missing = amount - Balance(currency);
    if (missing > 0 && OnLowCurrencyEvent.HasHandlers()) OnLowCurrencyEvent(currency, 0, missing, "", isThere, {});
    else isThere(missing <= 0);
}

void PlayerWallet::Changed(eCurrency currency, int change) {
    OnCurrencyChangeEvent(currency, Balance(currency), change);
    if (this == Instance) SaveChanges::Changed(SaveChanges::WALLET | SaveChanges::MY_PLAYER);
}

std::int64_t PlayerWallet::Balance(eCurrency currency) const {
    return Currencies::Has(currency) ? m_Currencies[currency] : 0;
}

bool PlayerWallet::GetCanCredit(eCurrency type, int amount) const {
    return !Currencies::Has(type) || Balance(type) + amount <= GetCurrencyLimit(type);
}

std::int64_t PlayerWallet::GetCurrencyLimit(eCurrency type) const {
    return GameVariables::Instance().PlayerWallet.Value(fmt::format("{}Max", NameOf(type)), 999'999);
}

bool PlayerWallet::isValidAmount(eCurrency currency, int cost) const {
    return Currencies::Has(currency) && Balance(currency) >= cost;
}

std::int64_t PlayerWallet::BoughtWith(int gold, eCurrency currency) const {
    return std::max<std::int64_t>(1, PerGold(currency) * gold);
}

std::int64_t PlayerWallet::GetGoldAmount(std::int64_t amount, eCurrency currencyType) const {
    std::int64_t perGold = PerGold(currencyType);
    if (perGold < 1) return 1;
    return std::max<std::int64_t>(1, amount / perGold + (amount % perGold > 0));
}

std::string PlayerWallet::Pack() const { return TextRecord::Pack(*this, "|"); }
void PlayerWallet::Saved(TextRecord::Fields& text) {
    using enum eCurrency;
    Currencies& all = m_Currencies;
    int unused = 0;
    text(all[Gold], all[Cash], all[Mettle], all[MatchChips], unused, unused, unused, unused, unused, unused, unused,
         unused, all[Respect], unused, unused, all[Special], unused, unused, all[Special2]);
    for (eCurrency newer : Currencies::Newer) text(all[newer]);
}
void PlayerWallet::LoadData(std::string_view data) {
    TextRecord::Load(data, *this, "|");
    constexpr std::int64_t MaxBalance = 1'000'000'000'000'000;  // keeps later sums from overflowing
    for (eCurrency currency : Currencies::All)
        m_Currencies[currency] = std::clamp<std::int64_t>(m_Currencies[currency], 0, MaxBalance);
}
