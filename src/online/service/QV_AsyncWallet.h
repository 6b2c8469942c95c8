#pragma once
#include "engine/base/OrderedMap.h"
#include "online/service/QV_AsyncTopic.h"

class QV_Wallet;

// What players own of each currency. Whoever follows OnGetWallet... hears of every change.
class QV_AsyncWallet : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncWallet> Instance;

    using Amounts = OrderedMap<std::string, double>;
    void GetWallet(Text userName, Tag tag);
    void CreditWallet(Text userName, const Amounts& amounts, Tag tag);
    void DebitWallet(Text userName, const Amounts& amounts, Tag tag);

    static inline SuccessEvent<Ptr<QV_Wallet>> OnGetWalletSuccessEvent, OnCreditWalletSuccessEvent,
        OnDebitWalletSuccessEvent;
    static inline FailureEvent OnGetWalletFailureEvent, OnCreditWalletFailureEvent, OnDebitWalletFailureEvent;

    void Created() override;
};
