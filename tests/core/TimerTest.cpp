#include "core/Timer.h"

#include "Test.h"
#include "core/GameClock.h"

namespace {

struct Counter : Component, ITimer {
    double seconds = 0;
    void TimelyUpdate(double deltaSeconds) override { seconds += deltaSeconds; }
};

TEST(Timer, EveryListenerGetsTheTimeThatPassedWhileTheGameWasClosed) {
    for (double expected : {0, 3600}) {  // seconds since the last start: none at the first one, then an hour
        GameClock::SetTest(1'800'000'000 + std::int64_t(expected));
        SceneObject* object = SceneObject::NewInactive("timed");
        auto *first = object->Add<Counter>(), *second = object->Add<Counter>();
        object->Add<Timer>()->updateRate = 1;
        object->SetActive(true);
        engine::RunFrames(5);
        EXPECT_EQ(first->seconds, expected);
        GameClock::SetTest(1'800'000'000 + std::int64_t(expected) - 50);  // the clock is set back
        engine::RunFrames(70);
        EXPECT_EQ(first->seconds, expected);
        EXPECT_EQ(second->seconds, expected);
        GameClock::SetTest(1'800'000'000);
        engine::RunFrames(70);
        engine::Reset();
    }
    GameClock::SetTest(0);
}

TEST(Timer, ListenersHearAtOnceThatTheMachineHasSlept) {
    GameClock::SetTest(1'800'000'000);
    SceneObject* object = SceneObject::NewInactive("timed");
    auto* counter = object->Add<Counter>();
    object->Add<Timer>()->updateRate = 600;
    object->SetActive(true);
    engine::RunFrames(5);
    double before = counter->seconds;
    GameClock::SetTest(1'800'003'600);
    engine::RunFrames(2);
    EXPECT_EQ(counter->seconds, before + 3600);
    engine::Reset();
    GameClock::SetTest(0);
}

}  // namespace
