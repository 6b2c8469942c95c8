#pragma once
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "localservice/Calendar.h"

// What members win for their alliance in the events that rank alliances. It stays with the alliance when they go, and
// is theirs again if they come back: so its members and those who have left have together what it has.
namespace localservice {

BoardPlan AllianceBoardOf(const Turn& turn);  // the one on which alliances stand

double AllianceScore(const State& state, const Turn& turn, const BoardPlan& board, const std::string& clan);
// Of all who have won something for it, whether they are still there or not.
std::vector<std::pair<std::string, double>> MemberScores(const State& state, const Turn& turn, const BoardPlan& board,
                                                         const std::string& clan);
// `member` is what the alliance knows of the account of that number; null once it has left.
double MemberScore(const State& state, const Turn& turn, const BoardPlan& board, const std::string& clan,
                   const std::string& number, const Json& member);

// Points that a player has just won, by the names of the scores.
void CountFor(State& state, const std::string& clan, const std::string& league, const std::string& number,
              const Json& won);
// The same for all that one of the service's own has won since he came. He leaves now.
void CountWhoLeaves(State& state, const std::string& clan, const std::string& number, const Json& member,
                    std::int64_t now);
// The alliance fights this event in sets, and has begun its first: from then on its own players win points.
void NoteFirstSet(State& state, const Turn& turn, const std::string& clan, std::int64_t begun);
// Brings a duel up to now, once its sides are: what the service's own win for the one that is behind counts more often.
// Players' games count theirs so themselves.
void CountForWhoIsBehind(State& state, const Turn& duel, const std::vector<std::string>& sides);
void CountFromNow(State& state, const Turn& duel, const std::vector<std::string>& sides);  // they had other rivals
// Who has won points for his alliance in the duel of that moment leaves when it is over, as players do.
bool IsBoundByDuel(const State& state, const std::string& clan, const std::string& number, const Json& member,
                   std::int64_t moment);

}  // namespace localservice
