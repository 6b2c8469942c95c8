#include "online/records/BoardCalls.h"

#include "engine/base/Log.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_LeagueConfigs.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Player.h"

GetBoard GetBoard::Own(const std::string& board, int rows, const TextMap& part) {
    return {{QV_SignedIn::Me(), board}, 0, rows, part};
}
GetBoardAround GetBoardAround::Own(const std::string& board, int top, int around, const TextMap& part) {
    if (top < 1 && around < 1) return {{QV_SignedIn::Me(), board}, 10, 5, {}, {}, part};
    if (around < 1) return {{QV_SignedIn::Me(), board}, top, 0, {}, {}, part};
    return {{QV_SignedIn::Me(), board}, top, 2 * around + 1, around, around, part};
}

ClearBoard ClearBoard::To(const std::string& board, std::optional<double> score, const TextMap& part) {
    return {board, score ? "reset" : "clear", part.empty() ? "all" : "params", score, part};
}

static Ptr<QV_LeaderboardConfig> ConfigOf(const std::string& board) {
    return QV_SignedIn::isPlayerValid() ? QV_SignedIn::Player()->leagues->GetLeaderboardConfig(board) : nullptr;
}
void BoardCall::Keep(const Reply& board) const {
    board->id = lb_id;
    if (Ptr<QV_LeaderboardConfig> config = ConfigOf(lb_id)) config->Follow(board), config->isDenied = false;
    for (auto& row : board->global) Log::Debug("Online", "board {}: {} has {}", lb_id, row->name, row->score);
    QV_GameScores::OnLoadedEvent(board);
}
// If the service says that the player is in no alliance, fetches the members' list, which shows whether that is true.
void BoardCall::KeepRefusal(const OBException& error) const {
    if (error.err_code != NoMember && error.err_str != "E_LB_PARAM_MISSING") return;
    if (Ptr<QV_LeaderboardConfig> config = ConfigOf(lb_id)) config->isDenied = true;
    if (QV_SignedIn::Clan()) AskService(GetClanMembers{QV_SignedIn::ClanId()});
}
void ClearBoard::Keep(const Reply&) const {
    if (Ptr<QV_LeaderboardConfig> config = ConfigOf(lb_id)) config->gameScores = nullptr, config->you = nullptr;
}
