#include "online/records/MatchCalls.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_Session.h"
#include "online/records/QV_Sessions.h"
#include "online/records/ScoreCalls.h"
#include "online/service/QV_AsyncChat.h"

using State = QV_Session_State;

// A player who was attacked and has lost may take revenge once. With `bRevengeLooping`, a won revenge gives the other
// side a revenge in turn.
static void SettleRevenge(QV_Session& session) {
    State &mine = session.from.state, &theirs = session.to.state;
    auto both = [&](State a, State b) { mine = a, theirs = b; };
    bool won = session.result == QV_Result_Type::Win;
    if (session.result == QV_Result_Type::Tie) return both(State::CannotTakeRevenge, State::CannotTakeRevenge);
    if (mine == State::None) both(State::CannotTakeRevenge, won ? State::CanTakeRevenge : State::CannotTakeRevenge);
    else if (mine == State::CanTakeRevenge && won && session.bRevengeLooping) both(State::None, State::CanTakeRevenge);
    else if (mine == State::CanTakeRevenge) both(State::RevengeTaken, State::RevengeTaken);
}

SendSession SendSession::Of(QV_Session& session) {
    // An id that isn't a number belongs to no league of the service.
    if (!QV_SignedIn::IsNumeric(session.leagueId)) session.leagueId.clear();
    if (session.result != QV_Result_Type::Tie) {
        const QV_SessionUserInfo& winner = session.result == QV_Result_Type::Win ? session.from : session.to;
        session.winner = winner.userName, session.winnerName = winner.name;
    }
    auto sent = Make<QV_Session>(session);  // a copy, so that a repeat after a failure sends the same data
    SettleRevenge(*sent);
    SendSession call{QV_SignedIn::Me(), {{"username", sent->to.userName}}, sent->from.score};
    call.oppn_score = sent->to.score == 0 ? "null" : NumberText(sent->to.score);
    call.result = ToLower(engine::NameOf(sent->result)), call.league_id = sent->leagueId;
    if (sent->bTempSession) call.temp_sess = "1";
    call.custom = {sent->Attached()};
    call.session = sent;
    return call;
}
void SendSession::Keep(const Reply& now) const {
    if (now.sess_id.empty()) return Log::Warn("Online", "a fight was taken without an id");
    KeepOwnScores(now.your_profile_scores);
    if (!oppn.id.empty()) QV_AsyncChat::Ring(oppn.id);
    // Without `session`, this call was repeated after a lost answer, perhaps by a new run of the game. The fight is
    // then fetched with the history.
    if (!session) return temp_sess.empty() ? AskService(GetSessions{.user = user, .limit = 50}) : void();
    session->id = now.sess_id, session->updatedOn = now.start_time_timestamp;
    if (session->bTempSession) return;
    QV_Sessions& history = *QV_SignedIn::Player()->sessions;
    history.AddSession(session, true);
    history.CheckForRevengeTaken();
}

void GetSessions::Keep(const Reply& now) const {
    QV_Sessions& history = *QV_SignedIn::Player()->sessions;
    for (auto& session : now.data) history.AddSession(session, false);
    history.CheckForRevengeTaken();
}
