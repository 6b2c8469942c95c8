#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class EventData;
struct PopupTexts;

// Tells a member how a duel or a set of his alliance has ended, and leads him to his prize. `prize` is the beginning of
// the id of the message with the prize; empty if there is none.
void TellEnd(PopupTexts told, const std::string& prize);

// Tells a member the result of a duel between alliances, if he is on the alliance screen when it ends. Other members
// find it in the news.
class EndOfDuel : public engine::Tracked {
public:
    ~EndOfDuel() { ExpireMark(); }
    void Follow();  // called every second, to notice the end of the duel
    void Leave() { duel_ = nullptr; }

private:
    Ptr<EventData> duel_;  // the running duel, or one that has ended and whose result isn't told yet
    bool isAsking_ = false;
};
