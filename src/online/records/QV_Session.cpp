/*
 * Turns the service's answers and notices about fights into sessions, starts new sessions and
 * keeps the player's history of them. A notice is first rearranged into the form of an answer, so
 * that ReadFrom handles both. Attached writes a fight's details as texts under the keys by which
 * ReadAttached finds them again. Fights are linked by revengeSessionId, which the history follows
 * to mark those that have been avenged.
 */
#include "online/records/QV_Session.h"

#include "engine/base/Dates.h"
#include "engine/base/Log.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_GameData.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_Sessions.h"
#include "online/records/QV_User.h"

// Assigns only the QV_Person part, so the side's score and state stay.
static void SetPerson(QV_SessionUserInfo& side, const QV_Person& who) { static_cast<QV_Person&>(side) = who; }

std::string QV_SessionUserInfo::DisplayName() const {
    return userName.starts_with("Bot_") && !firstName.empty() ? firstName : name;
}

bool QV_Session::IsRevengeTaken() const {
    return !revengeSessionId.empty() &&
           (from.state == QV_Session_State::RevengeTaken || to.state == QV_Session_State::RevengeTaken);
}
QV_Result_Type QV_Session::ResultOf(const QV_SessionUserInfo& side) const {
    // Goes by the winner and not by `result`, so a fight without a winner counts as a tie even
    // while its result is None.
    if (winner.empty()) return QV_Result_Type::Tie;
    return winner == side.userName ? QV_Result_Type::Win : QV_Result_Type::Loss;
}

TextMap QV_Session::Attached() const {
    TextMap attached;
    ForEachField(*this, [&](std::string_view key, const std::string& text) {
        // Empty texts are left out, and ReadAttached skips them as well, so an empty text can't
        // clear a field on the other end.
        if (!text.empty()) attached[std::string(key)] = text;
    });
    auto side = [&](const std::string& who, const QV_SessionUserInfo& side) {
        if (side.gameData) attached[who + "_gameData"] = side.gameData->ToJson();
        if (side.profileScores) attached[who + "_profileScores"] = side.profileScores->ToJson();
    };
    // In these keys "user" is the attacker and "oppn" the defender, whichever of them the player
    // is. In the service's answer, "oppn" is the player's opponent instead.
    side("user", from), side("oppn", to);
    if (bRevengeLooping) attached["revengeLooping"] = "1";
    attached["from_state"] = NumberText(int(from.state)), attached["to_state"] = NumberText(int(to.state));
    return attached;
}

// An unknown word is logged and changes nothing.
template <class E>
static void ReadNamed(const std::string& text, E& field, const char* what, const std::string& fight) {
    // Max marks a word that can't be read, so it is never stored as a value.
    const E read = profile::Named(text, E::Max);
    if (read == E::Max) Log::Warn("Online", "the {} of fight {} can't be read: {}", what, fight, text);
    else field = read;
}

void QV_Session::ReadAttached(const std::string& key, const std::string& value) {
    if (value.empty()) return;
    ForEachField(*this, [&](std::string_view name, std::string& text) {
        if (key == name) text = value;
    });
    if (key == "user_gameData") from.gameData = QV_GameData::Create(value);
    if (key == "oppn_gameData") to.gameData = QV_GameData::Create(value);
    if (key == "user_profileScores") from.profileScores = QV_ProfileScores::Create(value);
    if (key == "oppn_profileScores") to.profileScores = QV_ProfileScores::Create(value);
    if (key == "revengeLooping") {
        // A number other than 1 turns the flag off, while a text that is no number leaves it
        // alone.
        if (auto read = engine::ReadLong(value)) bRevengeLooping = *read == 1;
        else Log::Warn("Online", "whether fight {} goes on can't be read: {}", id, value);
    }
    if (key == "from_state") ReadNamed(value, from.state, "state", id);
    if (key == "to_state") ReadNamed(value, to.state, "state", id);
}

void QV_Session::ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
    const Json told = node.Copy();
    if (told["sess_id"].Text().empty()) return reader.Misfit(node, "a fight");
    id = told["sess_id"].Text(), leagueId = told["league_id"].Text();
    auto start = DateTime::Parse(told["start_time"].Text());
    // The time stamp is used only if the start time can't be parsed.
    updatedOn = start ? start->UnixSeconds() : told["timestamp"].Long();
    bool isPlayers = told["creator"].Bool();
    // The answer is told from the player's view, but a session is kept by attacker and defender.
    // If the player didn't begin the fight, `mine` is `to` and `theirs` is `from`.
    QV_SessionUserInfo &mine = isPlayers ? from : to, &theirs = isPlayers ? to : from;
    if (Ptr<QV_Player> player = QV_SignedIn::Player()) SetPerson(mine, *player);
    SetPerson(theirs, *engine::FromJson<Ptr<QV_User>>(told["oppn"]).Or(Make<QV_User>()));
    // Drops the players' present data, because those that are attached to the fight show how they were then.
    for (QV_SessionUserInfo* side : {&from, &to})
        side->customData.clear(), side->gameData = nullptr, side->profileScores = nullptr;
    // A score that isn't there becomes -1, which keeps it apart from a real score of 0.
    mine.score = told["score"].Double(-1), theirs.score = told["oppn_score"].Double(-1);
    userName = mine.userName, creator = from.userName, creator_name = from.name;
    if (!told["result"].Text().empty()) ReadNamed(told["result"].Text(), result, "result", id);
    // Both cases pick the texts of the side that began the fight: the player's own "extra", or the
    // opponent's "oppn_extra". This has to follow the clearing above, which would otherwise wipe
    // the attached data.
    for (auto& [key, value] : told[isPlayers ? "extra" : "oppn_extra"]["custom"].Members())
        if (value) ReadAttached(key, value.Text());
    // Comes after the attached texts, so that a win or a loss overrides a winner named there. If
    // the player defended and the result is Win, the winner is the user name in `to`.
    if (result == QV_Result_Type::Win) winner = mine.userName;
    if (result == QV_Result_Type::Loss) winner = theirs.userName;
    // A winner who is neither side is shown by the user name itself.
    if (!winner.empty()) winnerName = winner == to.userName ? to.name : winner == from.userName ? from.name : winner;
    // The attached scores are those of the time of the fight, but they get the name that the side
    // has now.
    for (QV_SessionUserInfo* side : {&from, &to})
        if (side->profileScores) side->profileScores->name = side->name;
}

Ptr<QV_Session> QV_Session::FromNotice(const Json& custom) {
    // An object with the scores of both players, or a number: the score of the player who has begun.
    const Json& score = custom["score"];
    // If the score is the number 120, it goes to "oppn_score" and the player's own is left empty.
    // As no "creator" is passed on, the opponent becomes `from` with 120 and the player `to` with
    // -1.
    const bool isOfBoth = score.IsObject();
    // The whole notice also serves as the opponent's attached texts; ReadAttached ignores the keys
    // that it doesn't know.
    return engine::FromJson<Ptr<QV_Session>>(
               Json::Object({{"sess_id", custom["sessid"]},
                             {"league_id", custom["league_id"]},
                             {"timestamp", custom["timestamp"]},
                             {"result", custom["result"]},
                             {"score", isOfBoth ? Json(score["you"].Double()) : Json()},
                             {"oppn_score", isOfBoth ? Json(score["oppn"].Double()) : score},
                             {"oppn", custom["from"]},
                             {"oppn_extra", Json::Object({{"custom", custom}})}}))
        .Or(nullptr);
}

Ptr<QV_Session> QV_Session::Create(const QV_User& opponent, Ptr<QV_Session> revenge, Ptr<QV_League> league) {
    Ptr<QV_Player> player = QV_SignedIn::isPlayerValid() ? QV_SignedIn::Player() : nullptr;
    if (!player || opponent.userName.empty() || player->IsMatched(opponent.userName)) return nullptr;
    auto session = Make<QV_Session>();
    session->userName = session->creator = player->userName;
    auto fill = [](QV_SessionUserInfo& side, const QV_Person& user) {
        SetPerson(side, user);
        // Scores that came with the user are kept. Otherwise the side gets scores with only the
        // names, so that both sides have some.
        if (side.profileScores) return;
        side.profileScores = Make<QV_ProfileScores>();
        side.profileScores->userName = user.userName, side.profileScores->name = user.name;
    };
    fill(session->from, *player), fill(session->to, opponent);
    if (league) session->leagueName = league->name, session->leagueId = league->id;
    if (revenge) {
        // The player attacks in the new fight, whatever the role was in the old one, so the states
        // follow the person and not the side. If the player defended then and `to` had
        // CanTakeRevenge, `from` has it now.
        bool started = revenge->from.userName == player->userName;
        session->from.state = started ? revenge->from.state : revenge->to.state;
        session->to.state = started ? revenge->to.state : revenge->from.state;
        session->revengeSessionId = revenge->id, session->gameType = revenge->gameType;
        session->bRevengeLooping = revenge->bRevengeLooping;
    }
    return session;
}

// The session must not be null, since it is used at once for the log.
void QV_Sessions::AddSession(Ptr<QV_Session> session, bool atFront) {
    Log::Debug("Online", "fight {}, {}: {}", session->id, NameOf(session->result),
               engine::PrintJson(session->Attached()));
    // Overwrites the known object instead of replacing it, so the fight keeps its place in the
    // list and `atFront` has no effect.
    if (Ptr<QV_Session> known = GetSession(session->id)) *known = *session;
    else sessionList.insert(atFront ? sessionList.begin() : sessionList.end(), session);
}

// An empty id matches nothing. So sessions without an id aren't merged into one another by
// AddSession, and a fight that avenges none leads to no other.
Ptr<QV_Session> QV_Sessions::GetSession(const std::string& sessionId) const {
    for (auto& session : sessionList)
        if (!sessionId.empty() && session->id == sessionId) return session;
    return nullptr;
}

void QV_Sessions::CheckForRevengeTaken() {
    for (auto& session : sessionList) {
        // A fight counts as revenge if it is still looping or if either side's state says that
        // revenge was taken.
        if (!session->bRevengeLooping && !session->IsRevengeTaken()) continue;
        if (Ptr<QV_Session> avenged = GetSession(session->revengeSessionId))
            avenged->from.state = avenged->to.state = QV_Session_State::RevengeTakenAgainst;
    }
    // Raised on each call, even if no state has changed.
    OnChangedEvent();
}
