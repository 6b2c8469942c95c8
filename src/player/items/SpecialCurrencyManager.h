#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "core/Currency.h"
#include "engine/base/Event.h"

struct SPECIAL_CURRENCY;

// Two currencies that exist for a limited time. Afterwards, the player's balance is converted into another currency.
class SpecialCurrencyManager {
public:
    struct Slot {
        int currencyId = 0;
        std::int64_t startTime = 0, endTime = 0;
        float conversionRate = 0;
        eCurrency convetCurrency = eCurrency::Gold;
        std::string currencyName;
        FIELDS_SOME(currencyId, startTime, endTime, conversionRate, convetCurrency, currencyName)

        bool isActive = false;
        bool isConverted = false;  // the currency was converted, and the player hasn't been told yet
        std::int64_t oldAmt = 0, convertedAmt = 0;
        eCurrency convertedCurrency = eCurrency::Gold;
        std::string convertedName;
    };
    Slot m_special, m_special2;
    static inline Event<eCurrency, const Slot&> OnConverted;

    void Initialize() {}
    bool IsActive() const { return m_special.isActive; }
    bool IsActive2() const { return m_special2.isActive; }
    void CheckAndUpdateCurrency();  // converts the player's balance if the currency's time is over; call it after login
    void CheckAndUpdateCurrency2();
    void ShowSpecialConversionPopup() { ShowPopup(m_special); }
    void ShowSpecial2ConversionPopup() { ShowPopup(m_special2); }

    std::string Pack() const;
    void LoadData(std::string_view data);

private:
    static void Check(Slot& slot, eCurrency currency, const SPECIAL_CURRENCY& now);
    static void Convert(Slot& slot, eCurrency currency);
    static void ShowPopup(Slot& slot);
};
