#pragma once
#include <string>

// What amounts of the world's currencies are worth in US dollars, by a table that the service sends once a day.
class QVCurrencyUtil {
public:
    static void Initialize();
    static double GetPriceInUSD(double priceInLocalCurrency, const std::string& currencyCode);  // 0 when unknown
};
