#include "online/records/QV_Wallet.h"

#include "online/backend/OBUser.h"
#include "online/service/QV_AsyncWallet.h"

double QV_Wallet::GetValue(const std::string& currency) const {
    const double* amount = currencies.Find(currency);
    return amount ? *amount : 0;
}
void QV_Wallet::AddNewCurrency(const std::string& currency, double value) {
    if (!currency.empty()) currencies[currency] = value;
}
void QV_Wallet::CopyFrom(const OBWallet& wallet) {
    for (auto& [currency, amount] : wallet.currencies) currencies[currency] = amount;
    userName = wallet.owner.UserName();
}
Ptr<QV_Wallet> QV_Wallet::Create(const OBWallet& wallet) {
    if (wallet.currencies.empty()) return nullptr;
    auto made = Make<QV_Wallet>();
    made->CopyFrom(wallet);
    return made;
}
void QV_Wallet::ClearAll() const {
    if (!currencies.empty() && QV_AsyncWallet::Instance)
        QV_AsyncWallet::Instance->DebitWallet(userName, currencies, "");
}
