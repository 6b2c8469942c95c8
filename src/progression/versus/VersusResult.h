#pragma once

class PvPOpponentUserData;
class UnFinishedFightData;
struct VersusBout;

// What the end of a versus fight changes: the robots rest, the win pays, and it counts for the player's records, the
// event's board and the season.
namespace VersusResult {

// Nobody else knows with whom one comes whom the game plays: his page shows them as soon as he is met.
void TellTeam(const PvPOpponentUserData& met);
int PointsOfWin(const VersusBout& bout);          // against this opponent, with the streak as it is now
void Apply(bool won, int points = 0);             // points: what a challenge is measured by
void HoldChallenge();                             // should the program end now, the duel counts without points
void LoseUnfinished(UnFinishedFightData& fight);  // the program was closed in the middle: that saves from nothing

}  // namespace VersusResult
