#pragma once
#include <string>

#include "engine/widgets/Widgets.h"

class EventData;

// A live event in words, as each of its cards shows it. The sentences are texts of the game, and all that they say is
// the event's own: no level, price or difficulty stands in for one that its plan lacks. What the plan has beside, its
// `extra`, are rules by which it is played, and no lines for players.
struct UIEvent {
    explicit UIEvent(const EventData& event);

    std::string name, description;
    int requiredLevel = 0;
    int amount = 0;                 // what entering costs him now, in money
    std::string entryCurrencyIcon;  // of that
    float progression = 0;          // how much of it the player has done, from 0 to 1
    std::string timestatusTxt;      // "Begins in 2h", "Ends in 6h"; empty for one without an end
    std::string percentTxt;         // of the progression: percents that he has in full, so 100% is all of it

    static bool HasSet(const EventData& event);           // of an alliance, that runs
    static std::string TimeLine(const EventData& event);  // the same text, for whoever counts down
    // Whoever has taken a side reads there how both stand; for others the label stays as it is.
    static Routine LoadSides(Ptr<EventData> event, UILabel& label, std::string between);
};
