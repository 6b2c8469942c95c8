/*
 * Sends requests about the wallet and the public numbers of the player's alliance to the backend
 * and turns the answers into changes of the alliance's record, followed by events. Created
 * connects the handlers, so answers reach the record only once it has run. Reading and changing
 * the numbers share one backend call and its callbacks; a QV_Route packed into the tag tells the
 * two apart when the answer comes.
 */
#include "online/clan/QV_AsyncClanWallet.h"

#include "engine/base/Text.h"
#include "online/backend/OBClan.h"
#include "online/backend/OBException.h"
#include "online/backend/OBUser.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanProfileScores.h"
#include "online/clan/QV_ClanWallet.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncLeagues.h"
#include "online/service/QV_Route.h"
#include "online/service/QV_SignedIn.h"

void QV_AsyncClanWallet::FetchClanWallet(Tag tag) {
    if (MayAsk() && Own() && InitialCheck(tag)) Own()->Get_OBClan()->RefreshWallet(tag);
}
void QV_AsyncClanWallet::CreditClanWallet(Text clanId, const Amounts& currencies, Tag tag) {
    if (MayAsk() && !currencies.empty() && InitialCheck(tag))
        Make<OBClan>(clanId)->CreditWallet(PlayerUser(), currencies, tag);
}

void QV_AsyncClanWallet::UpdateClanProfileScores(const TextMap& scores, Text leagueId, Tag tag) {
    if (!MayAsk() || !Own() || scores.empty() || !InitialCheck(tag)) return;
    TextMap sent;
    // Reduces a doubled sign to one: "--5" is sent as "-5" and "++5" as "+5", while "5" goes out
    // unchanged and replaces the number.
    for (auto& [name, value] : scores)  // a change by a signed number has its sign twice
        sent[name] = value.starts_with("--")   ? engine::Replace(value, "--", "-")
                     : value.starts_with("++") ? engine::Replace(value, "++", "+")
                                               : value;
    Own()->Get_OBClan()->UpdateScores(PlayerUser(), sent, QV_SignedIn::IsNumeric(leagueId) ? leagueId : "", tag);
}
// The answer to a change holds all numbers; this one changes none.
void QV_AsyncClanWallet::GetClanProfileScores(Tag tag) {
    // The route marks this as a read. Without it, the handler in Created would report a change and
    // tell the others to refresh.
    if (MayAsk() && Own() && InitialCheck(tag))
        Own()->Get_OBClan()->UpdateScores(PlayerUser(), {{"e5", "+0"}}, "", QV_Route{QV_Route::Clan, "", tag}.Text());
}

void QV_AsyncClanWallet::Created() {
    using Events::Clan;
    auto follow = [](const Ptr<OBClan>& clan) {
        if (!IsOwn(*clan)) return;
        // Copied one by one, so a currency that the answer leaves out keeps its last known amount.
        for (auto& [currency, amount] : clan->currencies) Own()->wallet->currencies[currency] = amount;
        Own()->wallet->bookings = clan->bookings;
        OnClanWalletUpdatedEvent(Own()->wallet);
    };
    Clan::OnGroupWalletRetrieved.Add(this, [follow](Ptr<OBClan> clan, Tag tag) {
        OnSuccess(tag);
        follow(clan);
        if (IsOwn(*clan)) OnGetClanWalletSuccessEvent(Own()->wallet, tag);
    });
    // The success is reported even if the alliance isn't the player's own, because
    // CreditClanWallet takes any id; `follow` leaves the record alone then.
    Clan::OnGroupWalletCredited.Add(this, [follow](Ptr<OBClan> clan, Tag tag) {
        OnSuccess(tag);
        follow(clan);
        if (isPlayerValid()) OnClanWalletCreditSuccessEvent(tag);
    });
    // The tag isn't used here: a debit only updates the record and raises
    // OnClanWalletUpdatedEvent.
    Clan::OnGroupWalletDebited.Add(this, [follow](Ptr<OBClan> clan, Tag) { follow(clan); });
    Forward(Clan::OnGroupWalletRetrievalFailed, OnGetClanWalletFailureEvent);
    Forward(Clan::OnGroupWalletCreditFailed, OnClanWalletCreditFailureEvent);

    Clan::OnGroupScoreUpdated.Add(this, [](Ptr<OBClan> clan, Tag marked) {
        QV_Route route = QV_Route::Read(marked);
        OnSuccess(route.tag);
        if (!IsOwn(*clan)) return;
        Own()->profileScores->CopyFrom(*clan);
        bool isRead = route.kind == QV_Route::Clan;
        (isRead ? OnGetClanProfileScoresSuccessEvent : OnUpdateClanProfileScoresSuccessEvent)(Own()->profileScores,
                                                                                              route.tag);
        // Only a change is passed on. A refresh message is answered with a read, as connected
        // below, so telling others after a read too would make the clients trigger each other
        // without end.
        if (!isRead) TellOthers([](QV_ChatHandler& chat) { chat.SendClanProfileScoresRefresh(); });
    });
    Clan::OnGroupScoreUpdateFailed.Add(this, [](const OBException& error, Tag marked) {
        QV_Route route = QV_Route::Read(marked);
        OnFaliure(error, route.tag);
        (route.kind == QV_Route::Clan ? OnGetClanProfileScoresFailureEvent : OnUpdateClanProfileScoresFailureEvent)(
            error.err_code, error.err_str, route.tag);
    });
    QV_AsyncChat::OnClanProfileScoresRefresh.Add(this, [this] { GetClanProfileScores(""); });
}
