#pragma once

class UnFinishedFightData;
struct VersusBout;

namespace VersusResult {

int PointsOfWin(const VersusBout& bout);  // against this opponent, at the current winning streak
void Apply(bool won, int points = 0);     // `points`: the result of a duel
void HoldChallenge();                     // from now on, the duel counts with 0 points if the game is closed
// Called if the game was closed during the fight, which is then lost unless it is a duel that had only just begun.
void LoseUnfinished(UnFinishedFightData& fight);

}  // namespace VersusResult
