#include "economy/ServerWallet.h"

#include "config/GameVariables.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_Wallet.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncWallet.h"

using Service = QV_AsyncMultiplayer;

namespace {

// Marks the requests that are ours; with "_CREDIT" behind it, a credit is to follow.
const std::string Ours = "UPDATE_WALLET";

}  // namespace

ServerWallet::ServerWallet() {
    Service::OnCreateLoginSuccessEvent.Add(this, [this](const Ptr<QV_Player>& player, const std::string&) {
        if (player) GiveStart();
    });
    QV_AsyncWallet::OnDebitWalletSuccessEvent.Add(this, [this](auto&&, const std::string& tag) { OnDebited(tag); });
    QV_AsyncWallet::OnCreditWalletSuccessEvent.Add(this, [this](auto&&, const std::string& tag) { OnCredited(tag); });
}

std::string ServerWallet::KeyOf(eCurrency currency) {
    auto position = std::ranges::find(Currencies::All, currency) - std::begin(Currencies::All);
    return "currency_" + std::to_string(position + 1);
}

void ServerWallet::GiveStart() {
    const WALLET_DATA& start = GameVariables::Instance().PlayerWallet;
    Amounts amounts;
    auto add = [&](eCurrency currency, std::int64_t amount) { amounts[KeyOf(currency)] = double(amount); };
    add(eCurrency::Gold, start.GoldInitial);
    add(eCurrency::Cash, start.CashInitial);
    add(eCurrency::Mettle, start.MettleInitial);
    add(eCurrency::MatchChips, start.MatchChipsInitial);
    add(eCurrency::Respect, start.RespectInitial);
    add(eCurrency::Special, start.SpecialInitial);
    add(eCurrency::Special2, start.Special2Initial);
    QV_AsyncWallet::Instance->CreditWallet(Service::userName, amounts, "");
}

void ServerWallet::Follow(const Currencies& balances) {
    if (!Service::Instance || !Service::IsUserLoggedIn || !Service::Instance->player) return;
    debits_.clear(), credits_.clear();
    const Ptr<QV_Wallet>& copy = Service::Instance->player->wallet;  // none while it is empty
    for (eCurrency currency : Currencies::All) {
        std::string key = KeyOf(currency);
        std::int64_t missing = *balances.Balance(currency) - (copy ? std::int64_t(copy->GetValue(key)) : 0);
        if (missing > 0) credits_[key] = double(missing);
        if (missing < 0) debits_[key] = double(-missing);
    }
    if (!debits_.empty())
        QV_AsyncWallet::Instance->DebitWallet(Service::userName, debits_, credits_.empty() ? Ours : Ours + "_CREDIT");
    else if (!credits_.empty()) QV_AsyncWallet::Instance->CreditWallet(Service::userName, credits_, Ours);
}

void ServerWallet::Change(eCurrency currency, int delta, const std::string& tag) {
    if (!Service::Instance || delta == 0) return;
    Amounts amount{{KeyOf(currency), std::abs(double(delta))}};
    if (delta < 0) QV_AsyncWallet::Instance->DebitWallet(Service::userName, amount, tag);
    else QV_AsyncWallet::Instance->CreditWallet(Service::userName, amount, tag);
}

void ServerWallet::OnDebited(const std::string& tag) {
    if (tag.find(Ours) == tag.npos) return;
    debits_.clear();
    if (tag.find("CREDIT") != tag.npos && !credits_.empty())
        QV_AsyncWallet::Instance->CreditWallet(Service::userName, credits_, Ours);
}

void ServerWallet::OnCredited(const std::string& tag) {
    if (tag.find(Ours) != tag.npos) credits_.clear();
}
