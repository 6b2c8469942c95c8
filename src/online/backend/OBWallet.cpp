#include "online/backend/OBWallet.h"

#include "engine/base/Text.h"
#include "online/backend/BaseRequest.h"
#include "online/backend/OBUser.h"
#include "online/backend/Reply.h"

namespace {

const Json& WalletIn(const Json& reply) {
    return reply.Has("wallet") ? reply["wallet"] : Need(reply, "updated_wallet");
}

void Change(OBWallet& wallet, const char* path, const OrderedMap<std::string, double>& amounts, const std::string& tag,
            Event<Ptr<OBWallet>, const std::string&>& done, const BaseRequest::Failed& failed) {
    BaseRequest request(REQ_TYPE::HTTP_POST, path, {wallet.owner.mode, wallet.owner.id}, tag);
    for (auto& [currency, amount] : amounts) request.AddField(currency, NumberText(amount));
    request.Execute(
        [&done, tag, wallet = wallet.owner.Wallet()](const Json& reply) {
            wallet->Update(WalletIn(reply));
            done(wallet, tag);
        },
        failed);
}

}  // namespace

void OBWallet::Refresh(const std::string& tag) {
    BaseRequest(REQ_TYPE::HTTP_GET, "wallet/{}/{}", {owner.mode, owner.id}, tag)
        .Execute(
            [tag, wallet = owner.Wallet()](const Json& reply) {
                wallet->Update(WalletIn(reply));
                Events::Wallet::OnWalletUpdated(wallet, tag);
            },
            Events::Wallet::OnWalletUpdateFailed);
}
void OBWallet::Credit(const OrderedMap<std::string, double>& amounts, const std::string& tag) {
    Change(*this, "wallet/{}/{}/credit", amounts, tag, Events::Wallet::OnWalletCreditSuccess,
           Events::Wallet::OnWalletCreditFailed);
}
void OBWallet::Debit(const OrderedMap<std::string, double>& amounts, const std::string& tag) {
    Change(*this, "wallet/{}/{}/debit", amounts, tag, Events::Wallet::OnWalletDebitSuccess,
           Events::Wallet::OnWalletDebitFailed);
}

void OBWallet::Update(const Json& wallet) {
    for (auto& [currency, amount] : wallet["currencies"].Members()) currencies[currency] = amount.Double();
}
