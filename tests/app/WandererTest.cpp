// Somebody who tries whatever he sees. tools/wander lets many do so, and looks at texts and layouts, too.
#include "app/Wanderer.h"

#include "screens/OnService.h"

class Wandering : public OnService {};

TEST_F(Wandering, AlwaysFindsAnAnswerAndAWayHome) {
    ASSERT_TRUE(OpenEvents());
    const unsigned last = std::getenv("TEST_LONG") ? 20 : 1;
    for (unsigned seed = 1; seed <= last; ++seed) {
        Wanderer wanderer(seed);
        wanderer.isCritical = false;
        wanderer.onSleep = [this](int hours) { now += hours * 3600, engine::RunFrames(60); };
        wanderer.onFault = [&](const Wanderer::Fault& fault) {
            std::string way;
            for (const std::string& word : fault.way) way += word + " ";
            ADD_FAILURE() << fault.text << "\non " << fault.place << "\nseed " << seed << ": " << way;
        };
        wanderer.Wander(200);
    }
}
