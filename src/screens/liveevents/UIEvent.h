#pragma once
#include <string>

#include "engine/widgets/Widgets.h"

class EventData;

// A live event in words, as each of its cards shows it.
struct UIEvent {
    explicit UIEvent(const EventData& event);

    std::string name, description;
    int requiredLevel = 0;
    int amount = 0;                 // what entering costs him now, in money
    std::string entryCurrencyIcon;  // of that
    float progression = 0;          // how much of it the player has done, from 0 to 1
    std::string timestatusTxt;      // "Begins in 2h", "Ends in 6h"; empty for one without an end
    std::string percentTxt;         // of the progression

    static std::string TimeLine(const EventData& event);  // the same text, for whoever counts down
    // Whoever has taken a side reads there how both stand; for others the label stays as it is.
    static Routine LoadSides(Ptr<EventData> event, UILabel& label, std::string between);
};
