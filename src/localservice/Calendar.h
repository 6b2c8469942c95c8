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

// Which live events there are. The content file holds plans: an event returns every few days, each turn of it is a
// league of its own. A league's id is the plan's type and four digits of the turn, so that any of them can be told
// again, however long it is over.
namespace localservice {

struct Turn {   // of a plan, with its times in seconds since 1970
    Json plan;  // with what is said of this turn alone
    std::int64_t number = 0, start = 0, end = 0;
    std::string Id() const;
    Json League(const State& state) const;  // as the game reads it
};

// How much the service's own players win on a board, and how many of them stand there.
struct BotPace {
    double per_hour = 0;
    float spread = 0;          // between the worst and the best of them
    std::optional<int> count;  // none: all
    FIELDS(per_hour, spread, count)
};
// What an event's plan says of one of its boards. No score of this service's players is out of bounds.
struct BoardPlan {
    std::string lb_id;     // within the event; empty: there is no such board
    std::string lb_field;  // by which it ranks: "league_scores['pts']"
    std::string lb_save_order, lb_ordering, lb_target;
    std::vector<std::string> lb_params;  // by the first the board is split
    BotPace bots;
    FIELDS(lb_id, lb_field, lb_save_order, lb_ordering, lb_target, lb_params, bots)

    explicit operator bool() const { return !lb_id.empty(); }
    bool RanksAlliances() const { return lb_target == "groups:clan"; }
    bool IsSplitBy(std::string_view what) const { return !lb_params.empty() && lb_params[0] == what; }
    bool Adds() const { return lb_save_order == "add"; }
    std::string ScoreName() const;  // "pts"
};

inline constexpr std::int64_t Day = 86400;                // seconds
inline constexpr std::int64_t AnnouncedBefore = 3 * Day;  // so long before it begins, players read of an event

// As the players' clocks show it: their days begin at midnight.
std::int64_t LocalSeconds(std::int64_t seconds);

// All that run, begin or end between two moments, by their start; of one mode, or of all.
std::vector<Turn> TurnsBetween(const State& state, std::int64_t from, std::int64_t to, std::string_view mode = "");
std::string ModeOf(const Json& plan);
bool IsDuel(const Turn& turn);                                   // in which each alliance has one other as its rival
Turn FindTurn(const State& state, const std::string& leagueId);  // refuses an unknown id
std::vector<BoardPlan> BoardsOf(const Turn& turn);
std::pair<Turn, BoardPlan> FindBoard(const State& state, const std::string& boardId);

}  // namespace localservice
