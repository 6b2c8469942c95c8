#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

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

inline constexpr std::int64_t Day = 86400;  // seconds

// As the players' clocks show it: their days begin at midnight.
std::int64_t LocalSeconds(std::int64_t seconds);

// All that run, begin or end between two moments, by their start; of one mode, or of all.
std::vector<Turn> TurnsBetween(const State& state, std::int64_t from, std::int64_t to, std::string_view mode = "");
std::string ModeOf(const Json& plan);
bool IsDuel(const Turn& turn);                                   // in which each alliance has one other as its rival
Turn FindTurn(const State& state, const std::string& leagueId);  // refuses an unknown id
std::pair<Turn, Json> FindBoard(const State& state, const std::string& boardId);  // and its entry in the plan
std::string ScoreName(const Json& board);  // by which that one ranks: "league_scores['pts']" -> "pts"

}  // namespace localservice
