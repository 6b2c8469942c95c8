#pragma once
#include "engine/base/Fields.h"
#include "engine/base/Ptr.h"

class EventData;
struct QV_LeaderboardConfig;
enum class eGameMode : int;

// A season runs for weeks beside the other events of its mode, and adds up their points.
namespace Seasons {

Ptr<EventData> Active(eGameMode mode);    // null between two seasons
Ptr<EventData> Previous(eGameMode mode);  // the last season that has ended, as long as the service lists it
Ptr<EventData> Next(eGameMode mode);      // null if none is announced
void Join(eGameMode mode);
void Add(eGameMode mode, int points);
// The season's leaderboard for players and not for alliances; may be null.
Ptr<QV_LeaderboardConfig> OwnBoard(const EventData& season);

// Points that the player has won for an alliance, and that the service hasn't confirmed.
struct Unconfirmed {
    double expected = 0;  // the player's score once these points have arrived
    int points = 0;       // 0: none are on their way
    FIELDS(expected, points)
};
Unconfirmed Noted(const EventData& season);
void Forget(const EventData& season);

}  // namespace Seasons
