#pragma once
#include <string>
#include <vector>

#include "localservice/Calendar.h"

// Duels: live events in which each alliance has one other alliance as its rival.
namespace localservice {

bool IsDuel(const Turn& turn);
std::vector<std::string> DuelOf(State& state, const Turn& turn, const std::string& clan);  // both, or none

// On the board of an event that ranks alliances; `plan` is that of the board.
double AllianceScore(State& state, const Turn& turn, const Json& plan, const std::string& clan);
// `member` is what the alliance knows of the account of that number.
double MemberScore(const State& state, const Turn& turn, const Json& plan, const std::string& clan,
                   const std::string& number, const Json& member);

}  // namespace localservice
