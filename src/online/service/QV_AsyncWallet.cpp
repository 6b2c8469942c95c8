#include "online/service/QV_AsyncWallet.h"

#include "online/backend/OBException.h"
#include "online/backend/OBUser.h"
#include "online/backend/OBWallet.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_Wallet.h"

void QV_AsyncWallet::GetWallet(Text user, Tag tag) {
    if (!user.empty() && InitialCheck(tag)) UserNamed(user)->wallet.Refresh(tag.empty() ? user : tag);
}
void QV_AsyncWallet::CreditWallet(Text user, const Amounts& amounts, Tag tag) {
    if (!amounts.empty() && !user.empty() && isPlayerValid() && InitialCheck(tag))
        UserNamed(user)->wallet.Credit(amounts, tag.empty() ? user : tag);
}
void QV_AsyncWallet::DebitWallet(Text user, const Amounts& amounts, Tag tag) {
    if (!amounts.empty() && !user.empty() && isPlayerValid() && InitialCheck(tag))
        UserNamed(user)->wallet.Debit(amounts, tag.empty() ? user : tag);
}

void QV_AsyncWallet::Created() {
    using Events::Wallet;
    auto read = [](Ptr<OBWallet> wallet, Tag) {
        if (!Player() || !Player()->IsMatched(wallet->owner.UserName())) return QV_Wallet::Create(*wallet);
        Player()->wallet->CopyFrom(*wallet);
        return Player()->wallet;
    };
    Forward(Wallet::OnWalletUpdated, OnGetWalletSuccessEvent, read);
    Forward(Wallet::OnWalletCreditSuccess, OnCreditWalletSuccessEvent, read);
    Forward(Wallet::OnWalletDebitSuccess, OnDebitWalletSuccessEvent, read);
    Forward(Wallet::OnWalletUpdateFailed, OnGetWalletFailureEvent);
    Forward(Wallet::OnWalletCreditFailed, OnCreditWalletFailureEvent);
    Forward(Wallet::OnWalletDebitFailed, OnDebitWalletFailureEvent);
    for (auto* changed : {&OnCreditWalletSuccessEvent, &OnDebitWalletSuccessEvent})
        changed->Add(this, [](Ptr<QV_Wallet> wallet, Tag tag) { OnGetWalletSuccessEvent(wallet, tag); });
    for (auto* refused : {&OnCreditWalletFailureEvent, &OnDebitWalletFailureEvent})
        refused->Add(this, [](int code, Text why, Tag tag) { OnGetWalletFailureEvent(code, why, tag); });
}
