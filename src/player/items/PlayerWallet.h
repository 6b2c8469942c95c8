#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "core/Currency.h"
#include "core/Saved.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"

class ServerWallet;

// The player's money. Change it only through AttemptCredit and AttemptDebit, which respect the limits.
class PlayerWallet {
public:
    static inline PlayerWallet* Instance = nullptr;

    using WalletUpdateCallback = Callback<bool /*success*/>;
    using Details = OrderedMap<std::string, std::int64_t>;

    // The player can't pay. Arguments: the currency, the amount (0 if it is paid later), what is missing, the purpose,
    // the payer's callback, which the listener must call, and details.
    static Event<eCurrency, int, std::int64_t, const std::string&, const WalletUpdateCallback&, const Details&>
        OnLowCurrencyEvent;
    static inline Event<eCurrency, std::int64_t /*the new balance*/, int /*change*/> OnCurrencyChangeEvent;

    void Initialize();

    // Adds the amount, up to the limit. A balance above the limit stays as it is. Returns false if the amount is below
    // 1 or the currency is no money.
    bool AttemptCredit(eCurrency currency, int amount);
    // Pays the full amount or nothing. If the payment fails, a listener of OnLowCurrencyEvent gets the callback.
    // Without a listener, the callback gets false.
    bool AttemptDebit(eCurrency currency, int amount, const std::string& sink,
                      const WalletUpdateCallback& callback = {}, const Details& details = {});
    // Takes back what the latest AttemptCredit in this currency gave. That may be less than `amount`, because of the
    // limit.
    void TakeBack(eCurrency currency, int amount);
    // For a price that is paid later. If the balance is too low, first offers to buy what is missing. Then `isThere`
    // hears whether the balance covers the price.
    void Ensure(eCurrency currency, int amount, const WalletUpdateCallback& isThere) const;

    std::int64_t Balance(eCurrency currency) const;  // 0 for a currency that a wallet can't hold
    std::int64_t Gold() const { return m_Currencies[eCurrency::Gold]; }
    std::int64_t Cash() const { return m_Currencies[eCurrency::Cash]; }
    std::int64_t Mettle() const { return m_Currencies[eCurrency::Mettle]; }
    std::int64_t MatchChips() const { return m_Currencies[eCurrency::MatchChips]; }
    std::int64_t Respect() const { return m_Currencies[eCurrency::Respect]; }
    std::int64_t Special() const { return m_Currencies[eCurrency::Special]; }
    std::int64_t Special2() const { return m_Currencies[eCurrency::Special2]; }
    Currencies m_Currencies;

    bool GetCanCredit(eCurrency type, int amount) const;
    std::int64_t GetCurrencyLimit(eCurrency type) const;
    bool isValidAmount(eCurrency currency, int cost) const;
    bool isValidAmount(const Currency& cost) const { return isValidAmount(cost.Type, int(cost.Amount)); }

    // How much of a currency so much gold buys, and how much gold an amount costs. Both are at least 1.
    std::int64_t BoughtWith(int gold, eCurrency currency) const;
    std::int64_t GetGoldAmount(std::int64_t amount, eCurrency currencyType) const;

    std::string Pack() const;
    void LoadData(std::string_view data);
    void Saved(TextRecord::Fields& text);
    void UpdateGameCurrenciesToServerWallet() const;

private:
    Currencies withoutRoom_;    // the part of the latest credit that was above the limit
    Ptr<ServerWallet> server_;  // null for a wallet that is only read from a saved text
    void Changed(eCurrency currency, int change);
};
