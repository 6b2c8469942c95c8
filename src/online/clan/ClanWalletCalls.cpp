#include "online/clan/ClanWalletCalls.h"

#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanProfileScores.h"
#include "online/records/QV_Player.h"
#include "online/records/ScoreFields.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_SignedIn.h"

void CreditClanWallet::Keep(const QV_ClanWallet& now) const {
    QV_ClanWallet::Follow(clanId, now);
    QV_AsyncChat::TellOthers([](QV_ChatHandler& chat) { chat.SendClanWalletRefresh(); });
}

UpdateClanProfileScores UpdateClanProfileScores::Own(const TextMap& scores) {
    UpdateClanProfileScores call{QV_SignedIn::ClanId(), QV_SignedIn::Me(), "", scores};
    FoldSigns(call.scores);
    return call;
}

void GetClanProfileScores::Keep(const Amounts& now) const {
    if (!QV_SignedIn::isPlayerValid() || !QV_SignedIn::Player()->IsJoinedToClan(clanId)) return;
    CopyScoreFields(now, *QV_SignedIn::Clan()->profileScores);
    QV_ClanProfileScores::OnUpdatedEvent();
}
void UpdateClanProfileScores::Keep(const Amounts& now) const {
    GetClanProfileScores{clanId}.Keep(now);
    QV_AsyncChat::TellOthers([](QV_ChatHandler& chat) { chat.SendClanProfileScoresRefresh(); });
}
