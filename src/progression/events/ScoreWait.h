#pragma once
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"

class EventData;
class ScoreSubmission;

// Lets the player wait until the service has the score. If it doesn't answer, the player may try again, or give up the
// score.
class ScoreWait : public Component {
public:
    using Done = Callback<bool /*the service has the score*/>;
    static void For(Ptr<ScoreSubmission> submission, Done done);
    // If the developers' switch says so, an event gives a reward only after the service has answered. If there is
    // nothing to wait for, `done` is called at once.
    static void BeforePrize(const Ptr<EventData>& event, Done done);

private:
    Routine Wait(Ptr<ScoreSubmission> submission, Done done);
    void AskForRetry(const ScoreSubmission& submission);

    int retries_ = 0;
    bool isSkipped_ = false;
};
