#pragma once
#include <string>
#include <vector>

#include "localservice/Calendar.h"

// Live events in which alliances compete in groups. The event's plan has the size: {"groups:clan": {"segment_size":
// 10}}.
namespace localservice {

// The parameter that divides a leaderboard into groups of alliances.
constexpr const char* ByClanGroup = "user.groups.clan.segment.segment_id";

// The alliance's group in the event. If it has none yet, it gets a new one with others of about its strength. Empty if
// the event has no groups.
std::string JoinClanGroup(State& state, const Turn& turn, const std::string& clan);
// Empty if the alliance has no group.
std::string ClanGroupOf(const State& state, const Turn& turn, const std::string& clan);
std::vector<std::string> ClansIn(const State& state, const Turn& turn, const std::string& group);
std::size_t ClanGroupSize(const Turn& turn);  // alliances in a group; 0: the event has no groups

}  // namespace localservice
