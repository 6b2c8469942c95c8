#pragma once
#include "online/clan/ClanTopic.h"

class QV_ClanProfileScores;
class QV_ClanWallet;

// What the player's alliance owns together, by the service's name of the currency, and the public numbers of alliances.
// Both change at the service alone; its answers bring the alliance's record up to date.
class QV_AsyncClanWallet : public ClanTopic {
public:
    static inline Ref<QV_AsyncClanWallet> Instance;
    using Amounts = OrderedMap<std::string, double>;

    void FetchClanWallet(Tag tag);
    // Also to an alliance that he has left since. The tag is the payment's own: sent again with it, it is booked once.
    // What the wallet pays for is written in the same step: ClanChange::cost.
    void CreditClanWallet(Text clanId, const Amounts& currencies, Tag tag);
    static inline SuccessEvent<Ptr<QV_ClanWallet>> OnGetClanWalletSuccessEvent;
    static inline SuccessEvent<> OnClanWalletCreditSuccessEvent;
    static inline Event<Ptr<QV_ClanWallet>> OnClanWalletUpdatedEvent;  // whatever brought its record up to date
    static inline FailureEvent OnGetClanWalletFailureEvent, OnClanWalletCreditFailureEvent;

    // "+5" and "-5" change a number, "5" replaces it.
    void UpdateClanProfileScores(const TextMap& scores, Text leagueId, Tag tag);
    void GetClanProfileScores(Tag tag);  // of the player's alliance; QV_AsyncClan::GetClanInfo tells those of others
    static inline SuccessEvent<Ptr<QV_ClanProfileScores>> OnUpdateClanProfileScoresSuccessEvent,
        OnGetClanProfileScoresSuccessEvent;
    static inline FailureEvent OnUpdateClanProfileScoresFailureEvent, OnGetClanProfileScoresFailureEvent;

    void Created() override;
};
