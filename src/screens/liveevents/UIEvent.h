#pragma once
#include <string>

#include "engine/widgets/Widgets.h"

class EventData;

// The texts and numbers of a live event that its cards show.
struct UIEvent {
    explicit UIEvent(const EventData& event);

    std::string name, description;
    int requiredLevel = 0;
    int amount = 0;  // the entry fee that the player has to pay now
    std::string entryCurrencyIcon;
    float progression = 0;  // how much of the event is done, from 0 to 1
    std::string timestatusTxt;
    std::string percentTxt;  // rounded down, so that 100% means everything

    // Whether the player's alliance is playing a set of the event's maps now.
    static bool HasSet(const EventData& event);
    // Says when the event begins or ends, such as "Ends in 6h", or that it has ended. May be empty for an endless
    // event.
    static std::string TimeLine(const EventData& event);
    // If the player has chosen a show in the event, writes into `label` how the shows stand. Otherwise the label stays
    // as it is.
    static Routine LoadSides(Ptr<EventData> event, UILabel& label, std::string between);
};
