#include "online/clan/ClanWalletCalls.h"

#include "engine/base/Text.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanProfileScores.h"
#include "online/records/QV_Player.h"
#include "online/records/ScoreFields.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_SignedIn.h"

UpdateClanProfileScores UpdateClanProfileScores::Own(const TextMap& scores) {
    UpdateClanProfileScores call{QV_SignedIn::ClanId(), QV_SignedIn::Me(), "", scores};
    for (auto& [name, value] : call.scores)  // a change by a signed number has its sign twice
        for (const char* twice : {"--", "++"})
            if (value.starts_with(twice)) value = engine::Replace(value, twice, {twice, 1});
    return call;
}

void GetClanProfileScores::Keep(const Amounts& now) const {
    if (!QV_SignedIn::isPlayerValid() || !QV_SignedIn::Player()->IsJoinedToClan(clanId)) return;
    CopyScoreFields(now, *QV_SignedIn::Clan()->profileScores);
    QV_ClanProfileScores::OnUpdatedEvent();
}
void UpdateClanProfileScores::Keep(const Amounts& now) const {
    GetClanProfileScores{clanId}.Keep(now);
    if (QV_AsyncChat::IsConnected()) QV_AsyncChat::Instance->ChatHandler()->SendClanProfileScoresRefresh();
}
