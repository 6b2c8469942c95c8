#pragma once
#include <string>

#include "engine/widgets/Widgets.h"

class EventData;

// The texts and numbers of a live event that its cards show.
struct UIEvent {
    explicit UIEvent(const EventData& event);

    std::string name, description;
    int requiredLevel = 0;
    int amount = 0;  // entry fee for the player now
    std::string entryCurrencyIcon;
    float progression = 0;  // how much of the event is done, from 0 to 1
    std::string timestatusTxt;
    std::string percentTxt;  // rounded down, so that 100% means everything

    static bool HasSet(const EventData& event);  // an alliance's set is running
    // Such as "Begins in 2h" or "Ends in 6h", or empty.
    static std::string TimeLine(const EventData& event);
    // If the player has chosen a show in the event, writes into `label` how the shows stand. Otherwise the label stays
    // as it is.
    static Routine LoadSides(Ptr<EventData> event, UILabel& label, std::string between);
};
