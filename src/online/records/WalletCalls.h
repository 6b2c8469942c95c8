#pragma once
#include "online/records/QV_Wallet.h"

struct WalletCall {
    using Reply = QV_Wallet;
    UserId user;
    FIELDS(user)
    void Keep(const QV_Wallet& now) const;
};
struct GetWallet : WalletCall {
    static constexpr ServiceCall Way{GET, "wallet/{mode}/{id}", "wallet", "updated_wallet"};
};
struct CreditWallet : WalletCall {
    static constexpr ServiceCall Way{POST, "wallet/{mode}/{id}/credit", "wallet", "updated_wallet"};
    Amounts amounts;
    FIELDS_OF(WalletCall, amounts)
};
struct DebitWallet : WalletCall {
    static constexpr ServiceCall Way{POST, "wallet/{mode}/{id}/debit", "wallet", "updated_wallet"};
    Amounts amounts;
    FIELDS_OF(WalletCall, amounts)
};
