#pragma once
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"

class EventData;
class ScoreSubmission;

// The player waits until the service has his score. When it doesn't answer he may try again, or leave the score.
class ScoreWait : public Component {
public:
    using Done = Callback<bool /*the score is there*/>;
    static void For(Ptr<ScoreSubmission> submission, Done done);
    // Where the switch asks for it, an event gives nothing before the service has answered: the prize is then saved
    // together with what it is for. What is won in the ring waits for its own points.
    static void BeforePrize(const Ptr<EventData>& event, Done done);  // none: nobody waits

private:
    Routine Wait(Ptr<ScoreSubmission> submission, Done done);
    void AskForRetry(const ScoreSubmission& submission);

    int retries_ = 0;
    bool isSkipped_ = false;
};
