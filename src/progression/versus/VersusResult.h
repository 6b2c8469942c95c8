#pragma once

class PvPOpponentUserData;
class UnFinishedFightData;
struct VersusBout;

// What the end of a versus fight changes: the robots rest, a win is rewarded, and the fight counts for the player's
// record, the event's leaderboard and the season.
namespace VersusResult {

// Tells the service which robots a bot has brought, so that the bot's profile shows them.
void TellTeam(const PvPOpponentUserData& met);
int PointsOfWin(const VersusBout& bout);  // against this opponent, at the current winning streak
void Apply(bool won, int points = 0);     // `points`: the result of a duel
void HoldChallenge();                     // from now on, the duel counts with 0 points if the game is closed
// Called if the game was closed during the fight, which is then lost unless it is a duel that had only just begun.
void LoseUnfinished(UnFinishedFightData& fight);

}  // namespace VersusResult
