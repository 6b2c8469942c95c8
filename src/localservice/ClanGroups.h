#pragma once
#include <string>
#include <vector>

#include "localservice/Calendar.h"

// In some events, alliances compete in groups. The event's plan has the size: {"groups:clan": {"segment_size": 10}}.
namespace localservice {

// The parameter that divides a leaderboard into groups of alliances.
constexpr const char* ByClanGroup = "user.groups.clan.segment.segment_id";

// Finds or creates the alliance's group. Empty if the event has no groups.
std::string JoinClanGroup(State& state, const Turn& turn, const std::string& clan);
// Empty if the alliance has no group.
std::string ClanGroupOf(const State& state, const Turn& turn, const std::string& clan);
std::vector<std::string> ClansIn(const State& state, const Turn& turn, const std::string& group);
std::size_t ClanGroupSize(const Turn& turn);  // alliances in a group; 0: the event has no groups

}  // namespace localservice
