#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/Json.h"
#include "localservice/ServiceRoutes.h"

// An event returns every few days. Each of its turns is a league, whose id is the plan's type and the turn's number.
namespace localservice {

struct Turn {   // one run of an event, with its times in seconds since 1970
    Json plan;  // the event's plan, with the changes for this turn
    std::int64_t number = 0, start = 0, end = 0;
    std::string Id() const;
    Json League(const State& state) const;
};

// How many points the bots win on a leaderboard, and how many bots are on it.
struct BotPace {
    double per_hour = 0;
    float spread = 0;          // share of `per_hour` that the best bot wins more, and the worst less
    std::optional<int> count;  // number of bots on the leaderboard; null: all
    FIELDS(per_hour, spread, count)
};
struct BoardPlan {
    std::string lb_id;     // the leaderboard's id within the event; empty: there is no such leaderboard
    std::string lb_field;  // the score by which the leaderboard ranks: "league_scores['pts']"
    std::string lb_save_order, lb_ordering, lb_target;
    std::vector<std::string> lb_params;  // the first parameter divides the leaderboard into parts
    BotPace bots;
    FIELDS(lb_id, lb_field, lb_save_order, lb_ordering, lb_target, lb_params, bots)

    explicit operator bool() const { return !lb_id.empty(); }
    bool RanksAlliances() const { return lb_target == "groups:clan"; }
    bool IsSplitBy(std::string_view what) const { return !lb_params.empty() && lb_params[0] == what; }
    bool Adds() const { return lb_save_order == "add"; }
    std::string ScoreName() const;  // the name in `lb_field`: "pts"
};

inline constexpr std::int64_t Day = 86400;                // seconds
inline constexpr std::int64_t AnnouncedBefore = 3 * Day;  // how long before its start an event is announced, in seconds

// Converts seconds since 1970 to this machine's time zone.
std::int64_t LocalSeconds(std::int64_t seconds);

// All turns of events that run, begin or end between two moments, sorted by their start. An empty `mode` means all
// modes.
std::vector<Turn> TurnsBetween(const State& state, std::int64_t from, std::int64_t to, std::string_view mode = "");
std::string ModeOf(const Json& plan);
bool IsDuel(const Turn& turn);                                   // each alliance has another one as its rival
Turn FindTurn(const State& state, const std::string& leagueId);  // refuses an unknown id
// False if the event is unknown, hasn't begun, or ended more than a week ago. Scores for it aren't kept.
bool CountsScores(const State& state, const std::string& leagueId);
std::vector<BoardPlan> BoardsOf(const Turn& turn);
std::pair<Turn, BoardPlan> FindBoard(const State& state, const std::string& boardId);

}  // namespace localservice
