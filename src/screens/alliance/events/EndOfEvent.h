#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class EventData;
struct PopupTexts;

// Tells a member how something has ended that his alliance has played, and leads him to his prize: the message whose id
// begins so. Empty: there is none.
void TellEnd(PopupTexts told, const std::string& prize);

// Whoever looks at his alliance when its duel ends is told how. The others read it among the news.
class EndOfDuel : public engine::Tracked {
public:
    ~EndOfDuel() { ExpireMark(); }
    void Follow();  // every second
    void Leave() { duel_ = nullptr; }

private:
    Ptr<EventData> duel_;  // that has run since he came
    bool isAsking_ = false;
};
