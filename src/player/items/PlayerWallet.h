#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "core/Currency.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"

class ServerWallet;

// The player's money. It changes through AttemptCredit and AttemptDebit only: they keep the limits, tell the screens
// and see to it that the change is saved.
class PlayerWallet {
public:
    using WalletUpdateCallback = Callback<bool /*success*/>;
    using Details = OrderedMap<std::string, std::int64_t>;

    // A payment that the balance does not cover: currency, amount (0: it is paid later), what is missing, what for, and
    // the payer's callback, which the listener takes over.
    static Event<eCurrency, int, std::int64_t, const std::string&, const WalletUpdateCallback&, const Details&>
        OnLowCurrencyEvent;
    static Event<eCurrency, std::int64_t /*the new balance*/, int /*change*/> OnCurrencyChangeEvent;

    void Initialize();  // a new player's balances; the service's copy follows this wallet from then on

    // Adds what fits under the limit; a balance already above it stays, as no
    // gift makes poorer. False when the amount is 0 or isn't money.
    bool AttemptCredit(eCurrency currency, int amount);
    // All or nothing. With a callback, a payment that fails is handed to OnLowCurrencyEvent.
    bool AttemptDebit(eCurrency currency, int amount, const std::string& sink,
                      const WalletUpdateCallback& callback = {}, const Details& details = {});
    // For what isn't paid at once. Whoever lacks some is asked here whether he exchanges gold for it.
    void Ensure(eCurrency currency, int amount, const WalletUpdateCallback& isThere) const;

    std::int64_t Balance(eCurrency currency) const;  // 0 for what has none
    std::int64_t Gold() const { return m_Currencies.Gold; }
    std::int64_t Cash() const { return m_Currencies.Cash; }
    std::int64_t Mettle() const { return m_Currencies.Mettle; }
    std::int64_t MatchChips() const { return m_Currencies.MatchChips; }
    std::int64_t Respect() const { return m_Currencies.Respect; }
    std::int64_t Special() const { return m_Currencies.Special; }
    std::int64_t Special2() const { return m_Currencies.Special2; }
    Currencies m_Currencies;

    bool GetCanCredit(eCurrency type, int amount) const;
    std::int64_t GetCurrencyLimit(eCurrency type) const;
    bool isValidAmount(eCurrency currency, int cost) const;
    bool isValidAmount(const Currency& cost) const { return isValidAmount(cost.Type, int(cost.Amount)); }

    // What gold buys, and the gold that an amount needs: at least 1.
    std::int64_t GetCashAmount(int gold) const { return BoughtWith(gold, eCurrency::Cash); }
    std::int64_t GetMettleAmount(int gold) const { return BoughtWith(gold, eCurrency::Mettle); }
    std::int64_t GetMatchChipsAmount(int gold) const { return BoughtWith(gold, eCurrency::MatchChips); }
    std::int64_t GetGoldAmount(std::int64_t amount, eCurrency currencyType) const;
    std::int64_t GetGoldAmountValue(std::int64_t amount, eCurrency type) const { return GetGoldAmount(amount, type); }

    std::string Pack() const;
    void LoadData(std::string_view data);
    void UpdateGameCurrenciesToServerWallet() const;  // the service's copy becomes what the player has

private:
    Ptr<ServerWallet> server_;  // of the player's own wallet: others come from saved texts
    std::int64_t BoughtWith(int gold, eCurrency currency) const;
    void Changed(eCurrency currency, int change);
};
