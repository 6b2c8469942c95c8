#include "online/service/QV_AsyncMatches.h"

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/backend/OBHistoryRecord.h"
#include "online/backend/OBSession.h"
#include "online/backend/OBUser.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_GameData.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_Session.h"
#include "online/records/QV_Sessions.h"
#include "online/records/QV_User.h"
#include "online/service/Ask.h"
#include "online/service/QV_AsyncLeagues.h"
#include "online/service/QV_AsyncMultiplayer.h"

using S = QV_AsyncMultiplayer;
using State = QV_Session_State;

// ---- Opponents ----

void QV_AsyncMatches::GetUsers(int limit, const TextMap& query, Tag tag) {
    if (isPlayerValid() && InitialCheck(tag)) OBSession::FindRandomOpponents(PlayerUser(), limit, query, tag);
}

// People of another game have teams that this one can't read.
static bool IsOfThisGame(const OBUser& user) {
    const std::string* game = user.Attribute("qv_game_name");
    return user.IsBot() || (game && (game->empty() || engine::EqualsIgnoreCase(*game, QV_ServerLayer::QV_GameName)));
}

void QV_AsyncMatches::SelectOpponent(Text user, Ptr<QV_League> league, Tag tag) {
    if (user.empty()) return;
    Ptr<QV_User> chosen;
    for (auto& known : matchMakingUsers_)
        if (!chosen && known->IsMatched(user)) chosen = known;
    if (!chosen) {
        chosen = Make<QV_User>();
        chosen->userName = user;
    }
    chosen->name = S::GetName(chosen->userName, chosen->firstName, chosen->lastName, chosen->email);
    SelectOpponent(chosen, nullptr, league, tag);
}

void QV_AsyncMatches::SelectOpponent(Ptr<QV_User> chosen, Ptr<QV_Session> revenge, Ptr<QV_League> league, Tag tag) {
    revengeTag_.clear();
    Ptr<QV_Session> session = CreateSession(chosen, revenge, league);
    if (!session) return OnOpponentSelectedFailureEvent(0, "Opps Something Went Wrong!", tag);
    opponent = chosen;
    OnOpponentSelectedSuccessEvent(session, chosen, tag);
}

Ptr<QV_Session> QV_AsyncMatches::CreateSession(Ptr<QV_User> other, Ptr<QV_Session> revenge, Ptr<QV_League> league) {
    if (!other || other->userName.empty() || !isPlayerValid() || Player()->IsMatched(other->userName)) return nullptr;
    auto session = Make<QV_Session>();
    session->userName = Player()->userName;
    auto fill = [](QV_SessionUserInfo& side, const auto& user) {
        side.userName = user.userName, side.name = user.name, side.picUrl = user.picUrl;
        side.firstName = user.firstName, side.lastName = user.lastName, side.bIsBot = user.bIsBot;
        side.profileScores = user.profileScores, side.gameData = user.gameData, side.customData = user.customData;
        if (side.profileScores) return;
        side.profileScores = Make<QV_ProfileScores>();
        side.profileScores->userName = user.userName, side.profileScores->name = user.name;
    };
    fill(session->from, *Player());
    fill(session->to, *other);
    if (league) session->leagueName = league->name, session->leagueId = league->id;
    if (revenge) {
        bool started = revenge->from.userName == Player()->userName;
        session->from.state = started ? revenge->from.state : revenge->to.state;
        session->to.state = started ? revenge->to.state : revenge->from.state;
        session->revengeSessionId = revenge->id, session->gameType = revenge->gameType;
        session->bRevengeLooping = revenge->bRevengeLooping;
    }
    return currentSession = session;
}

void QV_AsyncMatches::TakeRevenge(Ptr<QV_Session> lost, bool looping, Tag tag) {
    if (!lost || !isPlayerValid() || Player()->IsMatched(lost->OppnName()) || lost->OppnName().empty()) return;
    revengeSession_ = lost;
    lost->bRevengeLooping = looping;
    revengeTag_ = tag.empty() ? lost->id : tag;
    AskService(GetProfile::Of(lost->OppnName()),
               {this, [this, lost, tag = revengeTag_](auto& user) {
                    if (tag != revengeTag_) return;
                    if (user) return SelectOpponent(*user, lost, Player()->leagues->GetLeague(lost->leagueId), tag);
                    revengeTag_.clear();
                    OnOpponentSelectedFailureEvent(user.Error().err_code, user.Error().err_str, tag);
                }});
}

// ---- The result ----

// Who lost without having started the fight may take revenge once; a chain of revenges goes on while it is won.
static void SettleRevenge(QV_Session& session) {
    State &mine = session.from.state, &theirs = session.to.state;
    auto both = [&](State a, State b) { mine = a, theirs = b; };
    bool won = session.result == QV_Result_Type::Win;
    if (session.result == QV_Result_Type::Tie) return both(State::CannotTakeRevenge, State::CannotTakeRevenge);
    if (mine == State::None) both(State::CannotTakeRevenge, won ? State::CanTakeRevenge : State::CannotTakeRevenge);
    else if (mine == State::CanTakeRevenge && won && session.bRevengeLooping) both(State::None, State::CanTakeRevenge);
    else if (mine == State::CanTakeRevenge) both(State::RevengeTaken, State::RevengeTaken);
}

// What the other side, and this player's other devices, read back from the fight.
static TextMap Attached(const QV_Session& session) {
    TextMap attached;
    auto put = [&](const char* key, const std::string& value) {
        if (!value.empty()) attached[key] = value;
    };
    auto side = [&](const std::string& who, const QV_SessionUserInfo& side) {
        if (side.gameData) attached[who + "_gameData"] = side.gameData->ToJson();
        if (side.profileScores) attached[who + "_profileScores"] = side.profileScores->ToJson();
        put((who + "_customData").c_str(), side.customData);
    };
    put("revengeSessionId", session.revengeSessionId);
    side("user", session.from), side("oppn", session.to);
    if (session.bRevengeLooping) attached["revengeLooping"] = std::string("1");
    put("gameType", session.gameType), put("leagueName", session.leagueName), put("leagueId", session.leagueId);
    put("group", session.group), put("customData", session.customData);
    attached["from_state"] = NumberText(int(session.from.state));
    attached["to_state"] = NumberText(int(session.to.state));
    put("winner", session.winner), put("fromPicUrl", session.from.picUrl), put("toPicUrl", session.to.picUrl);
    return attached;
}

void QV_AsyncMatches::SendSession(Ptr<QV_Session> session, Tag tag) {
    if (!session) session = currentSession;
    if (!session || session->to.userName.empty() || session->result == QV_Result_Type::None || !isPlayerValid() ||
        Player()->IsMatched(session->to.userName) || !InitialCheck(tag))
        return;
    session->from.userName = Player()->userName;
    if (QV_AsyncLeagues::IsLeagueInHouse(session->leagueId) || !S::IsNumeric(session->leagueId))
        session->leagueId.clear();
    // Sent once more after a failure, it must say the same.
    QV_Session sent = *session;
    SettleRevenge(sent);
    if (sent.result != QV_Result_Type::Tie) {
        const QV_SessionUserInfo& winner = sent.result == QV_Result_Type::Win ? sent.from : sent.to;
        session->winner = sent.winner = winner.userName, session->winnerName = winner.name;
    }
    bool known = opponent && opponent->IsMatched(sent.to.userName) && opponent->GetOBUser();
    OBSession fight;
    fight.user = fight.current_initiator = UserNamed(Player()->userName);
    fight.league_id = sent.leagueId, fight.temporary = sent.bTempSession;
    auto mine = sent.result == QV_Result_Type::Win    ? SessionResult::WIN
                : sent.result == QV_Result_Type::Loss ? SessionResult::LOSS
                                                      : SessionResult::TIE;
    auto theirs = mine == SessionResult::WIN    ? SessionResult::LOSS
                  : mine == SessionResult::LOSS ? SessionResult::WIN
                                                : SessionResult::TIE;
    Ptr<OBUser> other = known ? opponent->GetOBUser() : Make<OBUser>("username", sent.to.userName);
    fight.round_scores = {{fight.user, sent.from.score, mine, nullptr}, {other, sent.to.score, theirs, nullptr}};
    fight.SendCompleted(Attached(sent), tag);
}

void QV_AsyncMatches::OnSessionSent(const OBSession& reply, Tag tag) {
    int index = -1;
    Ptr<QV_Session> session;
    if (!isPlayerValid()) return OnSuccess(tag);
    if (reply.temporary) {
        session = QV_Session::Create(reply);
        session->bTempSession = true;
    } else {
        index = Player()->sessions->AddSession(reply, 0);
        session = Player()->sessions->sessionList[std::size_t(index)];
        if (revengeSession_ && session->revengeSessionId == revengeSession_->id)
            revengeSession_->from.state = revengeSession_->to.state = State::RevengeTakenAgainst;
        Player()->sessions->CheckForRevengeTaken();
    }
    Player()->profileScores->CopyFrom(*reply.user);
    OnSuccess(tag);
    OnSendSessionSuccessEvent(session, index, tag);
}

void QV_AsyncMatches::GetSessions(int limit, Tag tag) {
    if (isPlayerValid() && InitialCheck(tag)) PlayerUser()->FetchHistory(0, limit, SortOrder::SORT_DESC, tag);
}

void QV_AsyncMatches::SignedOut() {
    matchMakingUsers_.clear(), revengeTag_.clear();
    opponent = nullptr, currentSession = revengeSession_ = nullptr;
}

void QV_AsyncMatches::Created() {
    using Events::Sessions;
    Forward(Sessions::OnRandomOppnsFound, OnGetUsersSuccessEvent, [this](const List<OBUser>& users, Tag) {
        if (!users.empty()) matchMakingUsers_.clear(), opponent = nullptr;  // else those of before are offered again
        for (auto& user : users)
            if (IsOfThisGame(*user) && !IsPlayers(*user)) matchMakingUsers_.push_back(QV_User::Create(user));
        return matchMakingUsers_;
    });
    Sessions::OnNewCompletedSessionSent.Add(this,
                                            [this](const OBSession& session, Tag tag) { OnSessionSent(session, tag); });
    using Events::UserProfile;
    UserProfile::OnHistoryRetrieved.Add(
        this, [this](Ptr<OBUser> user, const List<OBHistoryRecord>& records, std::int64_t, Tag tag) {
            if (IsPlayers(*user)) {
                for (auto& record : records) Player()->sessions->AddSession(*record, -1);
                Player()->sessions->CheckForRevengeTaken();
            }
            OnSuccess(tag);
            if (isPlayerValid())
                OnGetSessionsSuccessEvent(Player()->sessions, Player()->sessions->RecentSessions(), tag);
        });
    Forward(Sessions::OnRandomOppnSearchFailed, OnGetUsersFailureEvent);
    Forward(Sessions::OnNewCompletedSessionFailed, OnSendSessionFailureEvent);
    Forward(UserProfile::OnHistoryRequestFailed, OnGetSessionsFailureEvent);
}
