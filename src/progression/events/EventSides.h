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

// Requests the points of one side. The answer isn't kept, because the event's own record follows only the player's
// side.
struct GetSideBoard : GetBoard {
    static GetSideBoard Of(const EventData& event, eShowType side);
    void Keep(const Reply&) const {}
};

namespace EventSides {

std::vector<eShowType> Of(const EventData& event);  // empty if the event has no sides
// Name of the side that the player has chosen; empty: none yet.
std::string OwnName(const EventData& event);
// Text with the sides and their points, the best first.
std::string Standing(std::vector<EventSide> sides, bool isOver, const std::string& between);

}  // namespace EventSides
