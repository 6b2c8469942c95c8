#pragma once
#include <string>

// Converts prices to US dollars, with a table from the service.
class QVCurrencyUtil {
public:
    static void Initialize();
    // 0 if the currency is unknown.
    static double GetPriceInUSD(double priceInLocalCurrency, const std::string& currencyCode);
};
