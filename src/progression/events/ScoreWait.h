#pragma once
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"

class ScoreSubmission;

// The player waits until the service has his score. When it doesn't answer he may try again, or leave the score.
class ScoreWait : public Component {
public:
    using Done = Callback<bool /*the score is there*/>;
    static void For(Ptr<ScoreSubmission> submission, Done done);

private:
    Routine Wait(Ptr<ScoreSubmission> submission, Done done);
    void AskForRetry(const ScoreSubmission& submission);

    int retries_ = 0;
    bool isSkipped_ = false;
};
