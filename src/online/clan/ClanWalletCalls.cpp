#include "online/clan/ClanWalletCalls.h"

#include "engine/base/Log.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanProfileScores.h"
#include "online/records/QV_Player.h"
#include "online/records/ScoreFields.h"
#include "online/service/OtherGames.h"

void GetClanWallet::Keep(const QV_ClanWallet& now) const {
    if (!QV_SignedIn::isPlayerValid() || !QV_SignedIn::Player()->IsJoinedToClan(clanId)) return;
    QV_ClanWallet& own = *QV_SignedIn::Clan()->wallet;
    own.Take(now.currencies);
    own.bookings = now.bookings;
    QV_ClanWallet::OnClanWalletUpdatedEvent();
}
void CreditClanWallet::Keep(const QV_ClanWallet& now) const {
    GetClanWallet{clanId}.Keep(now);
    OtherGames::OnClanWallet();
}

UpdateClanProfileScores UpdateClanProfileScores::Own(const TextMap& scores) {
    UpdateClanProfileScores call{QV_SignedIn::ClanId(), QV_SignedIn::Me(), "", scores};
    FoldSigns(call.scores);
    if (const std::string* e1 = call.scores.Find("e1")) Log::Debug("Online", "the alliance's e1 is sent: {}", *e1);
    return call;
}

static void KeepScores(const UpdateClanProfileScores& call, const UpdateClanProfileScores::Reply& now) {
    if (!QV_SignedIn::isPlayerValid() || !QV_SignedIn::Player()->IsJoinedToClan(call.clanId)) return;
    QV_ClanProfileScores& scores = *QV_SignedIn::Clan()->profileScores;
    const double before = scores.e1;
    if (now.profile_scores) CopyScoreFields(*now.profile_scores, scores);
    else ChangeScoreFields(call.scores, scores);
    if (scores.e1 != before) Log::Debug("Online", "the alliance's e1: {}, now {}", before, scores.e1);
    QV_ClanProfileScores::OnUpdatedEvent();
}
void GetClanProfileScores::Keep(const Reply& now) const { KeepScores({clanId}, now); }
void UpdateClanProfileScores::Keep(const Reply& now) const {
    KeepScores(*this, now);
    OtherGames::OnClanScores();
}
