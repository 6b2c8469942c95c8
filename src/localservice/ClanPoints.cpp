#include "localservice/ClanPoints.h"

#include <algorithm>
#include <cmath>

#include "localservice/Groups.h"

namespace localservice {
namespace {

// What has been won for an alliance in a league; below it the part of each player, and of whoever has left.
std::string KeyOf(const std::string& league, const std::string& clan) { return "clanleague/" + league + "/" + clan; }

// The service's players win points for their alliance from the day on which they came.
double WonSinceHeCame(const State& state, const Turn& turn, const Json& board, const std::string& number,
                      const Json& member, std::int64_t now) {
    auto won = [&](const Turn& in, std::int64_t from, std::int64_t to) {
        const float skill = SkillIn(in, number);
        double points =
            BotScore(board["bots"], in, number, to, skill) - BotScore(board["bots"], in, number, from, skill);
        return std::round(points / 5) * 5;
    };
    std::int64_t since = member["since"].Long(), until = std::min(now, turn.end);
    if (!IsDuel(turn)) return won(turn, since, std::max(since, until));
    double score = 0;  // the same wins count for the season
    for (const Turn& season : TurnsBetween(state, turn.start, until, "ALLIANCE_SEASONS"))
        score += won(season, std::max(since, turn.start), std::max(since, until));
    return score;
}

Json MembersOf(const State& state, const std::string& clan) { return state.store.Get("clan/" + clan)["members"]; }

}  // namespace

Json AllianceBoardOf(const Turn& turn) {
    for (const Json& block : turn.plan["config"].Items())
        for (const Json& board : block["config_data"].Items())
            if (board["lb_target"].Text() == "groups:clan") return board;
    return {};
}

double AllianceScore(const State& state, const Turn& turn, const Json& board, const std::string& clan) {
    double score = state.store.Get(KeyOf(turn.Id(), clan))[ScoreName(board)].Double();
    const Json members = MembersOf(state, clan);
    for (auto& [number, member] : members.Members())
        if (state.IsBot(number)) score += WonSinceHeCame(state, turn, board, number, member, state.now());
    return score;
}

double MemberScore(const State& state, const Turn& turn, const Json& board, const std::string& clan,
                   const std::string& number, const Json& member) {
    double score = state.store.Get(KeyOf(turn.Id(), clan) + "/" + number)[ScoreName(board)].Double();
    bool isPlayed = member && state.IsBot(number);
    return isPlayed ? score + WonSinceHeCame(state, turn, board, number, member, state.now()) : score;
}

std::vector<std::pair<std::string, double>> MemberScores(const State& state, const Turn& turn, const Json& board,
                                                         const std::string& clan) {
    const Json members = MembersOf(state, clan);
    std::vector<std::pair<std::string, double>> scores;
    auto add = [&](const std::string& number, const Json& member) {
        if (double score = MemberScore(state, turn, board, clan, number, member); score > 0)
            scores.emplace_back(number, score);
    };
    for (auto& [number, member] : members.Members()) add(number, member);
    const std::string folder = KeyOf(turn.Id(), clan) + "/";
    for (auto& [key, won] : state.store.Below(folder))
        if (std::string number = key.substr(folder.size()); !members.Has(number)) add(number, {});
    return scores;
}

void CountFor(State& state, const std::string& clan, const std::string& league, const std::string& number,
              const Json& won) {
    const std::string together = KeyOf(league, clan);
    for (const std::string& key : {together, together + "/" + number}) {
        Json sum = state.store.Get(key);
        for (auto& [name, points] : won.Members()) sum.Set(name, sum[name].Double() + points.Double());
        if (sum) state.store.Put(key, sum);
    }
}

void CountWhoLeaves(State& state, const std::string& clan, const std::string& number, const Json& member,
                    std::int64_t now) {
    constexpr std::int64_t Shown = 14 * 86400;  // how the last ones have ended
    if (!state.IsBot(number)) return;
    for (const Turn& turn : TurnsBetween(state, now - Shown, now))
        if (const Json board = AllianceBoardOf(turn))
            if (double won = WonSinceHeCame(state, turn, board, number, member, now); won > 0)
                CountFor(state, clan, turn.Id(), number, Json::Object({{ScoreName(board), won}}));
}

bool IsBoundByDuel(const State& state, const std::string& clan, const std::string& number, const Json& member,
                   std::int64_t moment) {
    return std::ranges::any_of(TurnsBetween(state, moment, moment, "ALLIANCE_RIVAL"), [&](const Turn& duel) {
        return MemberScore(state, duel, AllianceBoardOf(duel), clan, number, member) > 0;
    });
}

}  // namespace localservice
