#pragma once
#include "engine/base/Fields.h"
#include "engine/base/Ptr.h"

class EventData;
struct QV_LeaderboardConfig;
enum class eGameMode : int;

// A season runs for weeks beside the other events of its mode, and gathers their points: for prizes on the way, and for
// a place among the others at its end.
namespace Seasons {

Ptr<EventData> Active(eGameMode mode);    // none between two seasons
Ptr<EventData> Previous(eGameMode mode);  // the last one that has ended, while the service still tells of it
Ptr<EventData> Next(eGameMode mode);      // none: it isn't announced yet
void Join(eGameMode mode);                // the one that runs, once
void Add(eGameMode mode, int points);
Ptr<QV_LeaderboardConfig> OwnBoard(const EventData& season);  // it ranks players, not alliances; may be none

// Where the makers want it so, an alliance's points are noted until the season's board shows them.
struct Unconfirmed {
    double expected = 0;  // the player's score, once they have arrived
    int points = 0;       // 0: none are on their way
    FIELDS(expected, points)
};
Unconfirmed Noted(const EventData& season);
void Forget(const EventData& season);

}  // namespace Seasons
