#pragma once
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "localservice/Calendar.h"

// The points that members win for their alliance in events that rank alliances. They stay with the alliance if a member
// leaves, and count as his again if he comes back. So the points of all members and former members add up to the
// alliance's.
namespace localservice {

BoardPlan AllianceBoardOf(const Turn& turn);  // the event's leaderboard that ranks alliances, if it has one

double AllianceScore(const State& state, const Turn& turn, const BoardPlan& board, const std::string& clan);
// The points of each member who has won some for the alliance, including former members.
std::vector<std::pair<std::string, double>> MemberScores(const State& state, const Turn& turn, const BoardPlan& board,
                                                         const std::string& clan);
// The points that an account has won for the alliance. `member` is the alliance's record of it; null after the member
// has left.
double MemberScore(const State& state, const Turn& turn, const BoardPlan& board, const std::string& clan,
                   const std::string& number, const Json& member);

// Adds points that a member has won for the alliance, by the names of the scores.
void CountFor(State& state, const std::string& clan, const std::string& league, const std::string& number,
              const Json& won);
// Saves the points that a bot has won for the alliance in recent events. Call it when a member leaves; for players, it
// does nothing.
void KeepPointsOfLeaver(State& state, const std::string& clan, const std::string& number, const Json& member,
                        std::int64_t now);
// Notes that the alliance began its first set in this event at `begun`. From then on, its bots win points.
void NoteFirstSet(State& state, const Turn& turn, const std::string& clan, std::int64_t begun);
// Calculates a duel's bonus up to now: the points of bots count more often for the alliance that is behind. Call it
// after both alliances were simulated. Players' games add the bonus themselves.
void AddDuelBonus(State& state, const Turn& duel, const std::vector<std::string>& sides);
// Call it when an alliance has got a new rival: its bonus is calculated from now on.
void RestartDuelBonus(State& state, const Turn& duel, const std::vector<std::string>& sides);
// Whether the member has won points in a duel that runs at that moment. Then he can't leave his alliance before its
// end.
bool IsBoundByDuel(const State& state, const std::string& clan, const std::string& number, const Json& member,
                   std::int64_t moment);

}  // namespace localservice
