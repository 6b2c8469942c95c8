#include "player/items/ServerWallet.h"

#include "config/GameVariables.h"
#include "online/backend/Ask.h"
#include "online/records/QV_Player.h"
#include "online/records/WalletCalls.h"
#include "online/service/QV_AsyncMultiplayer.h"

static void GiveStart() {
    Amounts amounts;
    for (eCurrency currency : Currencies::All)
        amounts[ServerWallet::KeyOf(currency)] =
            double(GameVariables::Instance().PlayerWallet.Value(fmt::format("{}Initial", NameOf(currency))));
    AskService(CreditWallet{QV_SignedIn::Me(), amounts});
}

ServerWallet::ServerWallet() {
    QV_AsyncMultiplayer::OnCreateLoginSuccessEvent.Add(this, [](auto&&...) { GiveStart(); });
}

std::string ServerWallet::KeyOf(eCurrency currency) {
    auto position = std::ranges::find(Currencies::All, currency) - std::begin(Currencies::All);
    return "currency_" + std::to_string(position + 1);
}

void ServerWallet::Follow(const Currencies& balances) {
    if (!QV_SignedIn::IsInitialized()) return;
    Amounts debits, credits;
    for (eCurrency currency : Currencies::All) {
        std::string key = KeyOf(currency);
        std::int64_t missing = balances[currency] - std::int64_t(QV_SignedIn::Player()->wallet->GetValue(key));
        if (missing > 0) credits[key] = double(missing);
        if (missing < 0) debits[key] = double(-missing);
    }
    auto credit = [credits] {
        if (!credits.empty()) AskService(CreditWallet{QV_SignedIn::Me(), credits});
    };
    if (debits.empty()) return credit();
    AskService(DebitWallet{QV_SignedIn::Me(), debits}, {this, [credit](auto& now) {
                                                            if (now) credit();
                                                        }});
}
