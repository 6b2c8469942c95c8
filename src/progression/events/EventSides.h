#pragma once
#include <string>
#include <vector>

#include "online/records/BoardCalls.h"

class EventData;
enum class eShowType : int;

// Some events let the player fight for one of two shows. What all who did so have won together decides between them.
struct EventSide {
    eShowType show{-1};
    double score = 0;
    bool isOwn = false;
};

// What one side has won. The event's own record follows the board of the player's side alone.
struct GetSideBoard : GetBoard {
    static GetSideBoard Of(const EventData& event, eShowType side);
    void Keep(const Reply&) const {}
};

namespace EventSides {

std::vector<eShowType> Of(const EventData& event);  // none where nobody takes sides
std::string OwnName(const EventData& event);        // his places are those among its fighters; empty: he has taken none
std::string Standing(std::vector<EventSide> sides, bool isOver, const std::string& between);  // the best first

}  // namespace EventSides
