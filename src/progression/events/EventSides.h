#pragma once
#include <string>
#include <vector>

#include "online/records/BoardCalls.h"

class EventData;
enum class eShowType : int;

// In some events, the player fights for one of several shows. The points of all players decide between them.
struct EventSide {
    eShowType show{-1};
    double score = 0;
    bool isOwn = false;
};

// Requests the points of one show. The answer isn't kept, because the event's own record follows only the player's
// show.
struct GetSideBoard : GetBoard {
    static GetSideBoard Of(const EventData& event, eShowType side);
    void Keep(const Reply&) const {}
};

namespace EventSides {

std::vector<eShowType> Of(const EventData& event);  // empty if players don't choose a show in this event
// Name of the show that the player has chosen; empty: none yet.
std::string OwnName(const EventData& event);
// Text with the shows and their points, the best first.
std::string Standing(std::vector<EventSide> sides, bool isOver, const std::string& between);

}  // namespace EventSides
