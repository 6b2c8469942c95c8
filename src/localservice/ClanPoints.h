#pragma once
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "localservice/Calendar.h"

// The points that members win for their alliance in events. They stay with the alliance when a member leaves.
namespace localservice {

BoardPlan AllianceBoardOf(const Turn& turn);  // empty if the event doesn't rank alliances

double AllianceScore(const State& state, const Turn& turn, const BoardPlan& board, const std::string& clan);
// What the alliance's bots win in the whole event if nobody joins or leaves.
double PointsOfBots(const State& state, const Turn& turn, const std::string& clan);
// Includes former members.
std::vector<std::pair<std::string, double>> MemberScores(const State& state, const Turn& turn, const BoardPlan& board,
                                                         const std::string& clan);
// `member` is the alliance's record of the account; null after the member has left.
double MemberScore(const State& state, const Turn& turn, const BoardPlan& board, const std::string& clan,
                   const std::string& number, const Json& member);

// Adds points that a member has won for the alliance, by the names of the scores.
void CountFor(State& state, const std::string& clan, const std::string& league, const std::string& number,
              const Json& won);
// Saves the points of a bot that leaves the alliance. Does nothing for players.
void KeepPointsOfLeaver(State& state, const std::string& clan, const std::string& number, const Json& member,
                        std::int64_t now);
// The alliance's first set has begun at `begun`. From then on at the latest, its bots win points.
void NoteFirstSet(State& state, const Turn& turn, const std::string& clan, std::int64_t begun);
// The points of bots count more often for the alliance that is behind. Call it after simulating both alliances.
void AddDuelBonus(State& state, const Turn& duel, const std::vector<std::string>& sides);
// Points won before now get no more bonus, because an alliance has got a new rival.
void RestartDuelBonus(State& state, const Turn& duel, const std::vector<std::string>& sides);
// True if the member has won points in a duel that runs at `moment`, and so can't leave before its end.
bool IsBoundByDuel(const State& state, const std::string& clan, const std::string& number, const Json& member,
                   std::int64_t moment);

}  // namespace localservice
