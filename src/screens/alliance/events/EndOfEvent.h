#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class EventData;
struct PopupTexts;

// Tells the player in a popup that an event is over. `prize` is the beginning of the id of the inbox message with the
// prize, or empty if there is none.
void TellEnd(PopupTexts told, const std::string& prize);

// Tells the result of a duel between alliances to a member who is on the alliance screen when the duel ends.
class EndOfDuel : public engine::Tracked {
public:
    ~EndOfDuel() { ExpireMark(); }
    void Follow();
    void Leave() { duel_ = nullptr; }

private:
    Ptr<EventData> duel_;  // the running duel, or one that has ended and whose result isn't told yet
    bool isAsking_ = false;
};
