#pragma once
#include <string>
#include <vector>

#include "localservice/Calendar.h"

// Live events in which alliances compete in groups. The plan says so: {"groups:clan": {"segment_size": 10}}.
namespace localservice {

constexpr const char* ByClanGroup = "user.groups.clan.segment.segment_id";  // splits a board by them

// The group of an alliance, for the whole event. The first one gets those that are about as strong and still alone.
// Empty where the event has no such groups.
std::string JoinClanGroup(State& state, const Turn& turn, const std::string& clan);
std::string ClanGroupOf(const State& state, const Turn& turn, const std::string& clan);  // empty when it is in none
std::vector<std::string> ClansIn(const State& state, const Turn& turn, const std::string& group);
std::size_t ClanGroupSize(const Turn& turn);  // 0: the event has none

}  // namespace localservice
