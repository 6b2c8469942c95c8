#include "localservice/Challenges.h"

#include <algorithm>
#include <cmath>

#include "localservice/Answers.h"
#include "localservice/Friends.h"
#include "online/backend/WireText.h"
#include "online/records/ChallengeCalls.h"

namespace localservice {
namespace {

constexpr std::int64_t ChallengeLasts = 86400;
// Seconds for which the result of a challenge is kept. `NoFightStays`: if it was declined or not answered in time.
constexpr std::int64_t ResultStays = 30 * 86400;
constexpr std::int64_t NoFightStays = 3 * 86400;
constexpr std::int64_t FightTakes = 600;  // in seconds; a player who has begun the answer in time may finish the fight

std::string ChallengeKey(const std::string& id) { return "challenge/" + id; }
std::string OtherOf(const Json& challenge, const std::string& player) {
    return challenge[challenge["from"].Text() == player ? "to" : "from"].Text();
}

std::vector<std::pair<std::string, Json>> ChallengesOf(const State& state, const std::string& player) {
    std::vector<std::pair<std::string, Json>> found;
    for (auto& [key, one] : state.store.Below("challenge/"))
        if ((*one)["from"].Text() == player || (*one)["to"].Text() == player)
            found.emplace_back(key.substr(std::string_view("challenge/").size()), *one);
    return found;
}

bool IsOpen(const State& state, const Json& challenge) {
    return challenge && !challenge["result"] && challenge["ends"].Long() > state.now();
}

// Empty while the challenge is open. "late": the player was challenged and hasn't fought in time.
std::string ResultFor(const std::string& player, const Json& challenge) {
    const std::string result = challenge["result"].Text();
    if (challenge["from"].Text() == player || result.empty() || result == "tie") return result;
    return result == "closed" ? "late" : result == "win" ? "loss" : "win";
}

void TellOfChallenge(State& state, const std::string& receiver, const std::string& id, const Json& challenge,
                     const char* message) {
    if (state.IsBot(receiver)) return;
    Json custom = Json::Object({{"from", Opponent(state, OtherOf(challenge, receiver))},
                                {"sessid", id},
                                {"result", ResultFor(receiver, challenge)},
                                {"score", challenge["score"]},
                                {"answer", challenge["answer"]},
                                {"timestamp", state.now()}});
    state.Notify(receiver, Json::Object({{"msg", message}, {"custom", custom}}));
}

void TellOfEnd(State& state, const std::string& receiver, const std::string& id, const Json& challenge) {
    if (state.IsBot(receiver)) return;
    const std::string other = OtherOf(challenge, receiver);
    Json who = state.Shown(other);
    who.Set("is_bot", state.IsBot(other) ? "true" : "false");
    Json event = Json::Object({{"sessid", id},
                               {"by_user", who},
                               {"result", ResultFor(receiver, challenge)},
                               {"time", state.now()},
                               {"time_str", state.Date(state.now())}});
    state.Notify(receiver, Json::Object({{"msg", "session_closed"}, {"event", event}}));
}

void Decide(State& state, const std::string& id, Json challenge, double answer, const std::string& robots = "") {
    challenge.Set("answerers", robots);
    double score = challenge["score"].Double();
    std::string from = challenge["from"].Text(), to = challenge["to"].Text();
    const char* result = answer > score ? "loss" : answer < score ? "win" : "tie";
    challenge.Set("answer", answer), challenge.Set("result", result), challenge.Set("decided", state.now());
    state.store.Put(ChallengeKey(id), challenge);
    CountFight(state, from, to, result);
    if (answer > score) std::swap(from, to);
    if (answer != score) {
        AddActivity(state, from, "CHALLENGE_WON", Json::Object({{"beaten", to}}));
        CountUp(state, from, "wins"), CountUp(state, to, "losses");
    }
    TellOfChallenge(state, challenge["from"].Text(), id, challenge, "challenge_reply");
}

// Ends a challenge that was declined or not answered in time. Neither player wins or loses.
void EndUnfought(State& state, const std::string& id, Json challenge, bool isDeclined) {
    const std::string to = challenge["to"].Text();
    challenge.Set("result", isDeclined ? "declined" : "closed"), challenge.Set("decided", state.now());
    if (isDeclined) challenge.Set("seen", Json::Object({{to, true}}));
    state.store.Put(ChallengeKey(id), challenge);
    TellOfEnd(state, challenge["from"].Text(), id, challenge);
    if (!isDeclined) TellOfEnd(state, to, id, challenge);
}

bool IsForgotten(const State& state, const Json& decided) {
    const std::string result = decided["result"].Text();
    const bool isFought = result != "closed" && result != "declined";
    return decided["decided"].Long() + (isFought ? ResultStays : NoFightStays) <= state.now();
}

Json DescribeChallenge(State& state, const std::string& id, const Json& challenge, const std::string& self) {
    bool isMine = challenge["from"].Text() == self;
    const Json &own = challenge[isMine ? "score" : "answer"], &theirs = challenge[isMine ? "answer" : "score"];
    const Json fights = Between(state, self, OtherOf(challenge, self));
    return Json::Object({{"sess_id", id},
                         {"oppn", ProfileAsSeen(state, OtherOf(challenge, self))},
                         {"creator", isMine},
                         {"score", Json::Object({{"you", own}, {"oppn", theirs}})},
                         {"robots", challenge[isMine ? "fighters" : "answerers"]},
                         {"oppn_robots", challenge[isMine ? "answerers" : "fighters"]},
                         {"result", ResultFor(self, challenge)},
                         {"won", fights["won"]},
                         {"lost", fights["lost"]},
                         {"end_time_timestamp", challenge["ends"]}});
}

bool HasChallenged(const State& state, const std::string& from, const std::string& to) {
    return std::ranges::any_of(ChallengesOf(state, from), [&](auto& entry) {
        return entry.second["to"].Text() == to && IsOpen(state, entry.second);
    });
}

Json ListChallenges(State& state, const GetChallenges& call) {
    std::string self = state.Account(call.user);
    EndChallenges(state, self);
    Json all = Json::List();
    for (auto& [id, challenge] : ChallengesOf(state, self))
        if (!challenge["seen"].Has(self)) all.Add(DescribeChallenge(state, id, challenge, self));
    return Json::Object({{"sessions", all}});
}

Json CountDuels(State& state, const GetDuels& call) {
    return Between(state, state.Account(call.user), state.Other(call.other));
}

// Two players may challenge each other at the same time. Then each of them has a challenge to answer.
ChallengeCall::Reply NewChallenge(State& state, const SendChallenge& call) {
    return {Challenge(state, state.Account(call.user), state.Other(call.other), call.score, call.robots)};
}

Json ChallengeFor(const State& state, const UserId& user, const std::string& id) {
    Json challenge = state.store.Get(ChallengeKey(id));
    if (!IsOpen(state, challenge) || challenge["to"].Text() != state.Account(user))
        throw Refusal{-160002, "E_SESSION_CLOSED", "nobody waits for this answer any more"};
    return challenge;
}

// Extends the challenge if necessary, so that a fight begun in time can be finished. Beginning again gives no more
// time.
Done BeginAnswer(State& state, const JoinSession& call) {
    Json challenge = ChallengeFor(state, call.user, call.sess_id);
    const std::int64_t begun = std::min(state.now(), challenge["time"].Long() + ChallengeLasts);
    challenge.Set("ends", std::max(challenge["ends"].Long(), begun + FightTakes));
    state.store.Put(ChallengeKey(call.sess_id), challenge);
    return {};
}

ChallengeCall::Reply AnswerChallenge(State& state, const ReplyChallenge& call) {
    const Json challenge = ChallengeFor(state, call.user, call.sess_id);
    Decide(state, call.sess_id, challenge, call.score, call.robots);
    return {call.sess_id};
}

void MarkSeen(State& state, const std::string& id, Json challenge, const std::string& player) {
    Json seen = challenge["seen"] ? challenge["seen"] : Json::Object();
    seen.Set(player, true), challenge.Set("seen", seen);
    state.store.Put(ChallengeKey(id), challenge);
}

// The player has seen the result, or declines a challenge.
Done CloseChallenge(State& state, const CloseSession& call) {
    std::string self = state.Account(call.user), key = ChallengeKey(call.sess_id);
    Json challenge = state.store.Get(key);
    if (!challenge || (challenge["from"].Text() != self && challenge["to"].Text() != self))
        throw Refusal{-160003, "E_NO_SESSION", "there is no such fight"};
    if (IsOpen(state, challenge) && challenge["to"].Text() == self)
        return EndUnfought(state, call.sess_id, challenge, true), Done();
    MarkSeen(state, call.sess_id, challenge, self);
    return {};
}

}  // namespace

bool AreFighting(const State& state, const std::string& one, const std::string& other) {
    return HasChallenged(state, one, other) || HasChallenged(state, other, one);
}

std::string Challenge(State& state, const std::string& from, const std::string& to, double score,
                      const std::string& robots) {
    if (HasChallenged(state, from, to)) throw Refusal{-160004, "E_SESSION_OPEN", "he has not answered the last one"};
    if (from == to || !(score >= 0 && score < 1e6) || robots.size() > 10'000)
        throw Refusal{-160001, "E_BAD_RESULT", "that is no fight"};
    std::string id = NewGuidDigits();
    Json challenge = Json::Object({{"from", from},
                                   {"to", to},
                                   {"score", score},
                                   {"fighters", robots},
                                   {"time", state.now()},
                                   {"ends", state.now() + ChallengeLasts}});
    if (state.IsBot(to)) {
        Random chance = ChanceOf(id);
        challenge.Set("drawn", DrawnScore(state, to, from, chance));
        challenge.Set("ready", state.now() + chance.Range(300, 4 * 3600));
    }
    state.store.Put(ChallengeKey(id), challenge);
    auto received = state.store.Below(ChallengeKey(""));
    std::erase_if(received, [&](auto& one) { return (*one.second)["to"].Text() != to; });
    LimitLeft(state, std::move(received), "from");
    TellOfChallenge(state, to, id, challenge, "new_challenge");
    return id;
}

void EndChallenges(State& state, const std::string& player) {
    for (auto& [id, challenge] : ChallengesOf(state, player)) {
        const std::int64_t ready = challenge["ready"].Long();
        if (!challenge["result"] && ready && ready <= state.now()) {
            // Doesn't date the result too far back: it would be deleted before a player who was away can read it.
            Moment then(state, std::max(ready, state.now() - ResultStays / 2));
            Decide(state, id, challenge, challenge["drawn"].Double());
        } else if (!challenge["result"] && !IsOpen(state, challenge)) EndUnfought(state, id, challenge, false);
        else if (challenge["result"] && IsForgotten(state, challenge)) state.store.Remove(ChallengeKey(id));
    }
}

double DrawnScore(const State& state, const std::string& player, const std::string& against, Random& chance) {
    auto strength = [&](const std::string& number) {
        return std::max(state.Record(number).profile_scores["level"].Double(), 1.0) + 5;
    };
    double own = strength(player), share = own / (own + strength(against));
    bool isWon = chance.Chance(float(std::clamp(share, 0.2, 0.8)));
    return std::round(isWon ? 1000 + chance.Range(50.f, 650.f) * share * 1.3 : chance.Range(150.f, 800.f));
}

const std::vector<Route>& ChallengeRoutes() {
    static const std::vector<Route> routes{On<ListChallenges>(),  On<NewChallenge>(),   On<BeginAnswer>(),
                                           On<AnswerChallenge>(), On<CloseChallenge>(), On<CountDuels>()};
    return routes;
}

}  // namespace localservice
