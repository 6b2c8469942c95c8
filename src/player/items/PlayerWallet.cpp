#include "player/items/PlayerWallet.h"

#include <algorithm>

#include "core/ItemCategory.h"
#include "core/SaveChanges.h"
#include "core/TextRecord.h"
#include "player/QuestCallbackManager.h"
#include "player/items/CurrencyKind.h"
#include "player/items/EconomyEvents.h"
#include "player/items/ServerWallet.h"

Event<eCurrency, int, std::int64_t, const std::string&, const PlayerWallet::WalletUpdateCallback&,
      const PlayerWallet::Details&>
    PlayerWallet::OnLowCurrencyEvent;

static std::int64_t PerGold(eCurrency currency) { return CurrencyKind::Get(currency, &CurrencyKind::perGold); }

void PlayerWallet::UpdateGameCurrenciesToServerWallet() const {
    if (server_) server_->Follow(m_Currencies);
}

void PlayerWallet::Initialize() {
    if (!server_) server_ = Make<ServerWallet>();
    for (eCurrency currency : Currencies::All)
        *m_Currencies.Balance(currency) = CurrencyKind::Get(currency, &CurrencyKind::initial);
}

bool PlayerWallet::AttemptCredit(eCurrency currency, int amount) {
    std::int64_t* balance = m_Currencies.Balance(currency);
    if (amount < 1 || !balance) return false;
    std::int64_t room = std::max<std::int64_t>(0, GetCurrencyLimit(currency) - *balance);
    int added = int(std::min<std::int64_t>(amount, room));
    *balance += added;
    EconomyEvents::OnMoneyMoved(currency, amount);
    Changed(currency, added);
    return true;
}

bool PlayerWallet::AttemptDebit(eCurrency currency, int amount, const std::string& sink,
                                const WalletUpdateCallback& callback, const Details& details) {
    std::int64_t* balance = m_Currencies.Balance(currency);
    // A price in eCurrency::Reward is always paid, because it has no balance. So is a price of 0, without an event.
    bool known = balance || amount == 0 || currency == eCurrency::Reward;
    std::int64_t missing = balance && amount > 0 ? amount - *balance : -std::int64_t(amount);
    if (amount < 0 || !known || (balance && missing > 0)) {
        if (OnLowCurrencyEvent.HasHandlers() && callback)
            OnLowCurrencyEvent(currency, amount, missing, sink, callback, details);
        else callback(false);
        return false;
    }
    if (balance && amount > 0) {
        *balance -= amount;
        QuestCallbackManager::Instance().m_OnUseItem(eItemCategory::CURRENCY, amount);
    }
    if (amount > 0) EconomyEvents::OnMoneyMoved(currency, -amount);
    if (balance && amount > 0) Changed(currency, -amount);
    callback(true);
    return true;
}

void PlayerWallet::Ensure(eCurrency currency, int amount, const WalletUpdateCallback& isThere) const {
    const std::int64_t missing = amount - Balance(currency);
    if (missing > 0 && OnLowCurrencyEvent.HasHandlers()) OnLowCurrencyEvent(currency, 0, missing, "", isThere, {});
    else isThere(missing <= 0);
}

void PlayerWallet::Changed(eCurrency currency, int change) {
    OnCurrencyChangeEvent(currency, *m_Currencies.Balance(currency), change);
    if (this == Instance) SaveChanges::Changed(SaveChanges::WALLET | SaveChanges::MY_PLAYER);
}

std::int64_t PlayerWallet::Balance(eCurrency currency) const {
    const std::int64_t* balance = m_Currencies.Balance(currency);
    return balance ? *balance : 0;
}

bool PlayerWallet::GetCanCredit(eCurrency type, int amount) const {
    const std::int64_t* balance = m_Currencies.Balance(type);
    return !balance || *balance + amount <= GetCurrencyLimit(type);
}

std::int64_t PlayerWallet::GetCurrencyLimit(eCurrency type) const {
    return CurrencyKind::Get(type, &CurrencyKind::limit, 999'999);
}

bool PlayerWallet::isValidAmount(eCurrency currency, int cost) const {
    const std::int64_t* balance = m_Currencies.Balance(currency);
    return balance && *balance >= cost;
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
    Currencies& all = m_Currencies;
    int unused = 0;
    text(all.Gold, all.Cash, all.Mettle, all.MatchChips, unused, unused, unused, unused, unused, unused, unused, unused,
         all.Respect, unused, unused, all.Special, unused, unused, all.Special2);
    for (eCurrency newer : Currencies::Newer) text(*all.Balance(newer));
}
void PlayerWallet::LoadData(std::string_view data) {
    TextRecord::Load(data, *this, "|");
    constexpr std::int64_t MaxBalance = 1'000'000'000'000'000;  // keeps later sums from overflowing
    for (eCurrency currency : Currencies::All)
        *m_Currencies.Balance(currency) = std::clamp<std::int64_t>(*m_Currencies.Balance(currency), 0, MaxBalance);
}
