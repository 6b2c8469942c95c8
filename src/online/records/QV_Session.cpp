#include "online/records/QV_Session.h"

#include "online/backend/OBHistoryRecord.h"
#include "online/backend/OBSession.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_GameData.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_Sessions.h"
#include "online/records/QV_User.h"
#include "online/service/QV_SignedIn.h"

void QV_SessionUserInfo::CopyFrom(const OBUser& user) {
    userName = user.UserName();
    firstName = profile::Text(user, "first_name"), lastName = profile::Text(user, "last_name");
    email = profile::Text(user, "email");
    name = QV_SignedIn::GetName(userName, firstName, lastName, email);
    bIsBot = user.IsBot();
    if (std::string url = user.picture_url(); !url.empty()) picUrl = url;
}
bool QV_SessionUserInfo::IsMatched(const std::string& other) const { return QV_SignedIn::IsMatched(userName, other); }
Ptr<QV_User> QV_SessionUserInfo::GetUser() const {
    if (userName.empty()) return nullptr;
    auto user = Make<QV_User>();
    user->userName = userName, user->firstName = firstName, user->lastName = lastName, user->email = email;
    user->name = name, user->picUrl = picUrl, user->bIsBot = bIsBot;
    user->profileScores = profileScores ? profileScores : Make<QV_ProfileScores>();
    if (!profileScores) user->profileScores->userName = userName, user->profileScores->name = name;
    user->country = user->profileScores->country;
    user->latitude = user->profileScores->latitude, user->longitude = user->profileScores->longitude;
    return user;
}

Ptr<QV_Session> QV_Session::Create(const OBSession& session) {
    auto made = Make<QV_Session>();
    made->CopyFrom(session);
    return made;
}
Ptr<QV_Session> QV_Session::Create(const OBHistoryRecord& record) {
    auto made = Make<QV_Session>();
    made->CopyFrom(record);
    return made;
}

std::string QV_SessionUserInfo::DisplayName() const {
    return userName.starts_with("Bot_") && !firstName.empty() ? firstName : name;
}

bool QV_Session::IsRevengeTaken() const {
    return !revengeSessionId.empty() &&
           (from.state == QV_Session_State::RevengeTaken || to.state == QV_Session_State::RevengeTaken);
}
QV_Result_Type QV_Session::ResultOf(const QV_SessionUserInfo& side) const {
    if (winner.empty()) return QV_Result_Type::Tie;
    return winner == side.userName ? QV_Result_Type::Win : QV_Result_Type::Loss;
}

void QV_Session::populateFrom(const Json& attributes) {
    for (auto& [key, value] : attributes.Members())
        if (value) populate(key, value.Text());
}
void QV_Session::populate(const std::string& key, const std::string& value) {
    if (value.empty()) return;
    std::pair<const char*, std::string*> texts[] = {{"revengeSessionId", &revengeSessionId},
                                                    {"user_customData", &from.customData},
                                                    {"oppn_customData", &to.customData},
                                                    {"gameType", &gameType},
                                                    {"leagueName", &leagueName},
                                                    {"leagueId", &leagueId},
                                                    {"group", &group},
                                                    {"customData", &customData},
                                                    {"winner", &winner},
                                                    {"fromPicUrl", &from.picUrl},
                                                    {"toPicUrl", &to.picUrl}};
    for (auto& [name, field] : texts)
        if (key == name) *field = value;
    if (key == "user_gameData") from.gameData = QV_GameData::Create(value);
    if (key == "oppn_gameData") to.gameData = QV_GameData::Create(value);
    if (key == "user_profileScores") from.profileScores = QV_ProfileScores::Create(value);
    if (key == "oppn_profileScores") to.profileScores = QV_ProfileScores::Create(value);
    if (key == "revengeLooping") bRevengeLooping = ParseInt(value) == 1;
    if (key == "from_state") from.state = profile::Named(value, from.state);
    if (key == "to_state") to.state = profile::Named(value, to.state);
}

void QV_Session::FinishNames() {
    if (!winner.empty()) winnerName = winner == to.userName ? to.name : winner == from.userName ? from.name : winner;
    for (QV_SessionUserInfo* side : {&from, &to})
        if (side->profileScores) side->profileScores->name = side->name;
}

void QV_Session::CopyFrom(const OBSession& session) {
    id = session.sess_id;
    updatedOn = session.start_time_timestamp;
    if (!session.league_id.empty()) leagueId = session.league_id;
    if (session.user) userName = session.user->UserName();
    if (session.current_initiator) creator = session.current_initiator->UserName();
    if (session.attribs)
        for (const char* name : {"revengeLooping", "gameType", "leagueName"})
            populate(name, (*session.attribs)[name].Text());
    for (const OBSession::RoundScore& round : session.round_scores) {
        if (!round.user) continue;
        bool isFrom = round.user->UserName() == creator;
        QV_SessionUserInfo& side = isFrom ? from : to;
        side.CopyFrom(*round.user);
        side.score = round.score;
        if (isFrom && round.extra_data) populateFrom(*round.extra_data);
        if (isFrom) creator_name = side.name;
        if (side.userName == userName)
            result = round.result == SessionResult::WIN    ? QV_Result_Type::Win
                     : round.result == SessionResult::LOSS ? QV_Result_Type::Loss
                                                           : QV_Result_Type::Tie;
        if (round.result == SessionResult::WIN) winner = side.userName;
    }
    FinishNames();
}

// The record is written from its owner's view.
void QV_Session::CopyFrom(const OBHistoryRecord& record) {
    id = record.sess_id;
    updatedOn = record.start_time_timestamp;
    if (!record.league_id.empty()) leagueId = record.league_id;
    result = profile::Named(record.result, QV_Result_Type::None);
    userName = record.owner->UserName();
    bool byOwner = record.creator == record.owner;
    from.CopyFrom(byOwner ? *record.owner : *record.oppn);
    to.CopyFrom(byOwner ? *record.oppn : *record.owner);
    from.score = byOwner ? record.my_score : record.oppn_score;
    to.score = byOwner ? record.oppn_score : record.my_score;
    creator = from.userName, creator_name = from.name;
    if (auto& attached = byOwner ? record.my_custom_data : record.oppn_custom_data) populateFrom(*attached);
    if (result == QV_Result_Type::Win) winner = userName;
    if (result == QV_Result_Type::Loss) winner = record.oppn->UserName();
    FinishNames();
}

// ---- All of them ----

template <class Source>
int QV_Sessions::Add(const Source& source, const std::string& id, int atIndex) {
    for (std::size_t i = 0; i < sessionList.size(); ++i)
        if (sessionList[i]->id == id) return sessionList[i]->CopyFrom(source), int(i);
    std::size_t at = atIndex < 0 ? sessionList.size() : std::min(std::size_t(atIndex), sessionList.size());
    auto session = QV_Session::Create(source);
    sessionList.insert(sessionList.begin() + std::ptrdiff_t(at), session);
    newSessionList.push_back(session);
    return int(at);
}
int QV_Sessions::AddSession(const OBSession& session, int atIndex) { return Add(session, session.sess_id, atIndex); }
int QV_Sessions::AddSession(const OBHistoryRecord& record, int atIndex) { return Add(record, record.sess_id, atIndex); }

Ptr<QV_Session> QV_Sessions::GetSession(const std::string& sessionId) const {
    for (auto& session : sessionList)
        if (!sessionId.empty() && session->id == sessionId) return session;
    return nullptr;
}

void QV_Sessions::CheckForRevengeTaken() {
    for (auto& session : sessionList) {
        if (!session->bRevengeLooping && !session->IsRevengeTaken()) continue;
        if (Ptr<QV_Session> avenged = GetSession(session->revengeSessionId))
            avenged->from.state = avenged->to.state = QV_Session_State::RevengeTakenAgainst;
    }
}

void QV_Sessions::Clear() { *this = {}; }
