#include "localservice/ClanPoints.h"

#include <algorithm>
#include <cmath>

#include "localservice/Groups.h"

namespace localservice {
namespace {

// The alliance's stored points. Below this key are those of single members.
std::string KeyOf(const std::string& league, const std::string& clan) { return "clanleague/" + league + "/" + clan; }

Json MembersOf(const State& state, const std::string& clan) { return state.store.Get("clan/" + clan)["members"]; }

std::string SetsKey(const std::string& league, const std::string& clan) { return "clansets/" + league + "/" + clan; }

// In events with sets, nobody wins points before the alliance's first set.
std::int64_t FirstSet(const State& state, const Turn& turn, const std::string& clan) {
    if (ModeOf(turn.plan) != "ALLIANCE_EVENT") return turn.start;
    if (std::int64_t known = state.store.Get(SetsKey(turn.Id(), clan)).Long()) return known;
    const Json members = MembersOf(state, clan);
    for (auto& [number, member] : members.Members())
        // A bot that leads the alliance opens a set as soon as it can. A player who leads it hasn't opened one yet.
        if (member["role"].Text() == "owner")
            return state.IsBot(number) ? std::clamp(member["leads"].Long(), turn.start, turn.end) : turn.end;
    return turn.end;
}

// In a duel, bots win the same points as in the season.
class BotPoints {
public:
    BotPoints(const State& state, const Turn& turn, const BoardPlan& board, const std::string& clan)
        : turn_(turn), board_(board), start_(FirstSet(state, turn, clan)) {
        if (IsDuel(turn)) seasons_ = TurnsBetween(state, turn.start, turn.end, "ALLIANCE_SEASONS");
    }

    double Won(const std::string& number, const Json& member, std::int64_t from, std::int64_t to) const {
        from = std::clamp(std::max(from, member["since"].Long()), start_, turn_.end);
        to = std::clamp(to, from, turn_.end);
        auto wonIn = [&](const Turn& turn) { return ScoreAt(turn, number, to) - ScoreAt(turn, number, from); };
        if (!IsDuel(turn_)) return wonIn(turn_);
        double won = 0;
        for (const Turn& season : seasons_) won += wonIn(season);
        return won;
    }

private:
    double ScoreAt(const Turn& turn, const std::string& number, std::int64_t moment) const {
        return std::round(BotScore(board_.bots, turn, number, moment, SkillIn(turn, number)) / 5) * 5;
    }

    const Turn& turn_;
    const BoardPlan& board_;
    const std::int64_t start_;
    std::vector<Turn> seasons_;
};

}  // namespace

BoardPlan AllianceBoardOf(const Turn& turn) {
    for (const BoardPlan& board : BoardsOf(turn))
        if (board.RanksAlliances()) return board;
    return {};
}

static double ScoreAt(const State& state, const Turn& turn, const BoardPlan& board, const std::string& clan,
                      std::int64_t moment) {
    double score = state.store.Get(KeyOf(turn.Id(), clan))[board.ScoreName()].Double();
    const Json members = MembersOf(state, clan);
    const BotPoints play(state, turn, board, clan);
    for (auto& [number, member] : members.Members())
        if (state.IsBot(number)) score += play.Won(number, member, turn.start, moment);
    return score;
}
double AllianceScore(const State& state, const Turn& turn, const BoardPlan& board, const std::string& clan) {
    return ScoreAt(state, turn, board, clan, state.now());
}

double PointsOfBots(const State& state, const Turn& turn, const std::string& clan) {
    const BoardPlan board = AllianceBoardOf(turn);
    const BotPoints play(state, turn, board, clan);
    double points = 0;
    const Json members = MembersOf(state, clan);
    for (auto& [number, member] : members.Members())
        if (state.IsBot(number)) points += play.Won(number, member, turn.start, turn.end);
    return points;
}

double MemberScore(const State& state, const Turn& turn, const BoardPlan& board, const std::string& clan,
                   const std::string& number, const Json& member) {
    double score = state.store.Get(KeyOf(turn.Id(), clan) + "/" + number)[board.ScoreName()].Double();
    bool isPlayed = member && state.IsBot(number);
    return isPlayed ? score + BotPoints(state, turn, board, clan).Won(number, member, turn.start, state.now()) : score;
}

std::vector<std::pair<std::string, double>> MemberScores(const State& state, const Turn& turn, const BoardPlan& board,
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

// If a player loses points, the alliance loses at most those that the player has won for it.
void CountFor(State& state, const std::string& clan, const std::string& league, const std::string& number,
              const Json& won) {
    const std::string together = KeyOf(league, clan), own = together + "/" + number;
    Json all = state.store.Get(together), part = state.store.Get(own);
    for (auto& [name, points] : won.Members()) {
        const double before = part[name].Double(), now = std::max(before + points.Double(), 0.0);
        part.Set(name, now), all.Set(name, all[name].Double() + now - before);
    }
    if (all) state.store.Put(together, all);
    if (part) state.store.Put(own, part);
}

void KeepPointsOfLeaver(State& state, const std::string& clan, const std::string& number, const Json& member,
                        std::int64_t now) {
    constexpr std::int64_t Shown = 14 * 86400;  // long enough to include the latest finished events
    if (!state.IsBot(number)) return;
    for (const Turn& turn : TurnsBetween(state, now - Shown, now))
        if (const BoardPlan board = AllianceBoardOf(turn))
            if (double won = BotPoints(state, turn, board, clan).Won(number, member, turn.start, now); won > 0)
                CountFor(state, clan, turn.Id(), number, Json::Object({{board.ScoreName(), won}}));
}

void NoteFirstSet(State& state, const Turn& turn, const std::string& clan, std::int64_t begun) {
    const std::string key = SetsKey(turn.Id(), clan);
    if (!state.store.Find(key)) state.store.Put(key, std::min(begun, FirstSet(state, turn, clan)));
}

// "bonusList" says how often each point counts: first for the alliance that is behind, then for the other one.
static void AddBonus(State& state, const Turn& duel, const std::string& clan, bool isBehind, std::int64_t from,
                     std::int64_t to) {
    const Json& times = duel.plan["config"][0]["config_data"][0]["allianceRivalData"]["bonusList"];
    const int more = times[isBehind ? 0 : 1].Int(1) - 1;
    if (more < 1) return;
    const BoardPlan board = AllianceBoardOf(duel);
    const Json members = MembersOf(state, clan);
    const BotPoints play(state, duel, board, clan);
    for (auto& [number, member] : members.Members())
        if (double won = state.IsBot(number) ? play.Won(number, member, from, to) : 0; won > 0)
            CountFor(state, clan, duel.Id(), number, Json::Object({{board.ScoreName(), more * won}}));
}

// Keys of the moment up to which the bonus was calculated, and of the first alliance's lead at that moment.
static std::string CountedKey(const Turn& duel, const std::vector<std::string>& sides) {
    return "duelcounted/" + duel.Id() + "/" + std::min(sides[0], sides[1]);
}
static std::string LeadKey(const std::string& counted) { return "duellead/" + counted; }
void RestartDuelBonus(State& state, const Turn& duel, const std::vector<std::string>& sides) {
    const std::string counted = CountedKey(duel, sides);
    state.store.Put(counted, state.now());
    state.store.Remove(LeadKey(counted));
}

void AddDuelBonus(State& state, const Turn& duel, const std::vector<std::string>& sides) {
    constexpr std::int64_t Step = 3600;  // seconds after which it is checked again which alliance is behind
    if (sides.size() < 2) return;
    const std::string one = std::min(sides[0], sides[1]), other = std::max(sides[0], sides[1]);
    const std::string counted = CountedKey(duel, sides);
    const std::int64_t last = state.store.Get(counted).Long(duel.start), now = std::min(state.now(), duel.end);
    if (last >= now) return;
    const BoardPlan board = AllianceBoardOf(duel);
    auto leadAt = [&](std::int64_t moment) {
        return ScoreAt(state, duel, board, one, moment) - ScoreAt(state, duel, board, other, moment);
    };
    double lead = state.store.Find(LeadKey(counted)) ? state.store.Get(LeadKey(counted)).Double() : leadAt(last);
    for (std::int64_t from = last, to; from < now; from = to, lead = leadAt(to)) {
        to = std::min(from + Step, now);
        AddBonus(state, duel, one, lead < 0, from, to);
        AddBonus(state, duel, other, lead > 0, from, to);
    }
    state.store.Put(counted, now);
    state.store.Put(LeadKey(counted), lead);
}

bool IsBoundByDuel(const State& state, const std::string& clan, const std::string& number, const Json& member,
                   std::int64_t moment) {
    return std::ranges::any_of(TurnsBetween(state, moment, moment, "ALLIANCE_RIVAL"), [&](const Turn& duel) {
        return MemberScore(state, duel, AllianceBoardOf(duel), clan, number, member) > 0;
    });
}

}  // namespace localservice
