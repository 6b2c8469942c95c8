#pragma once
#include <string>

// Converts prices to US dollars, with a table that the service sends once a day.
class QVCurrencyUtil {
public:
    static void Initialize();
    // 0 if the currency is unknown.
    static double GetPriceInUSD(double priceInLocalCurrency, const std::string& currencyCode);
};
