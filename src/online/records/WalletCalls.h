#pragma once
#include "online/records/QV_Wallet.h"

// What can be asked about a player's wallet. The record of who is signed in follows each answer.
struct WalletCall {
    using Reply = QV_Wallet;
    UserId user;
    FIELDS(user)
    void Keep(const QV_Wallet& now) const;
};
struct GetWallet : WalletCall {  // his profile tells him the same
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
