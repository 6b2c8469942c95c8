#include "online/records/QV_Wallet.h"

#include <algorithm>

double QV_Wallet::GetValue(const std::string& currency) const {
    const double* amount = currencies.Find(currency);
    constexpr double MaxAmount = 1e15;
    return amount && *amount > 0 ? std::min(*amount, MaxAmount) : 0;
}
void QV_Wallet::AddNewCurrency(const std::string& currency, double value) {
    if (!currency.empty()) currencies[currency] = value;
}
void QV_Wallet::CopyFrom(const QV_Wallet& now) {
    for (auto& [currency, amount] : now.currencies) currencies[currency] = amount;
}
