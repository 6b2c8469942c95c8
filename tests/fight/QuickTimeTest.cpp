#include "Test.h"
#include "engine/input/Input.h"
#include "fight/fighter/InputBuffer.h"
#include "fight/fighter/QTEventManager.h"
#include "fight/fighter/TapwellHandler.h"

using Gesture = eGestureEventTypes;

namespace {

struct QuickTime : testing::Test, engine::Tracked {
    void SetUp() override {
        QTEventManager::OnQTEStarted.Add(this,
                                         [this](const std::string& key, eQTEType, Gesture) { heard += "+" + key; });
        QTEventManager::OnQTEStopped.Add(this, [this](const std::string& key) { heard += "-" + key; });
    }
    // Begins a quick-time event that is complete after five inputs.
    void Begin(Gesture gesture, float lifeTime, float drain) {
        heard.clear();
        events.AddQTE({.m_QTEKey = "Test",
                       .m_swipeDirection = gesture,
                       .m_lifeTime = lifeTime,
                       .m_progressValue = 0.2f,
                       .m_depletionStatus = drain > 0,
                       .m_depletionRate = drain});
        events.StartQTE("Test", eQTEType::DAMAGE_QTE);
        engine::RunFrames(14);
    }
    void Input(Gesture gesture, int times) {
        while (times-- > 0) events.ReceiveInputs(gesture);
    }
    QTEventManager& events = QTEventManager::Instance();
    std::string heard;
};

}  // namespace

TEST_F(QuickTime, InputsFillTheBar) {
    Begin(Gesture::Tap, 0, 0);
    EXPECT_EQ(heard, "+Test");
    Input(Gesture::Right, 9);  // not the gesture that the event asks for
    Input(Gesture::Tap, 4);
    engine::RunFrames(2);
    EXPECT_TRUE(QTEventManager::IsActive());
    Input(Gesture::Tap, 1);
    engine::RunFrames(2);
    EXPECT_FALSE(QTEventManager::IsActive());
    EXPECT_TRUE(events.Result());
    EXPECT_FLOAT_EQ(events.SpHealthDamageFactor(), 0.5f);
    EXPECT_EQ(heard, "+Test");  // the end isn't reported yet, because the full bar is shown for a moment
    engine::RunFrames(32);
    EXPECT_EQ(heard, "+Test-");
}

TEST_F(QuickTime, TheEventEndsWhenItsTimeIsUpOrItsBarHasDrained) {
    Begin(Gesture::Tap, 0.5f, 0);
    Input(Gesture::Tap, 3);
    engine::RunFrames(32);
    EXPECT_EQ(heard, "+Test-Test");
    EXPECT_FLOAT_EQ(events.InputPercentage(), 0.6f);

    Begin(Gesture::Tap, 0, 0.01f);
    Input(Gesture::Tap, 1);
    engine::RunFrames(10);
    EXPECT_NEAR(events.InputPercentage(), 0.1f, 0.001f);
    engine::RunFrames(30);
    EXPECT_EQ(events.InputPercentage(), 0);
}

TEST_F(QuickTime, ATapJustAfterTheWordDisappearsStillCounts) {
    bool isAsked = true;
    QTEventManager::OnInputOver.Add(this, [&] { isAsked = false; });
    Begin(Gesture::Tap, 1, 0);
    for (int frames = 0; frames < 60 && isAsked; ++frames) engine::RunFrames(1);
    EXPECT_FALSE(isAsked);
    engine::RunFrames(20);
    Input(Gesture::Tap, 1);
    EXPECT_FLOAT_EQ(events.InputPercentage(), 0.2f);
}

TEST_F(QuickTime, APausedFightTakesNoInput) {
    Begin(Gesture::Tap, 0, 0);
    Time::SetScale(0);
    Input(Gesture::Tap, 9);
    Time::SetScale(1);
    EXPECT_EQ(events.InputPercentage(), 0);
    Input(Gesture::Tap, 1);
    EXPECT_GT(events.InputPercentage(), 0);
    events.ExitQTE();
}

TEST_F(QuickTime, AnUnknownOrCancelledEventNeverBegins) {
    ExpectError("no quick-time event");
    events.StartQTE("Nothing", eQTEType::DAMAGE_QTE);
    EXPECT_FALSE(QTEventManager::IsActive());
    events.StartQTE("SpecialMove1", eQTEType::DEFENCE_QTE);
    events.ExitQTE();
    events.ExitQTE();
    engine::RunFrames(30);
    EXPECT_EQ(heard, "-SpecialMove1");
}

// A swipe counts only along the axis in which it begins. Turning back begins a new swipe.
TEST_F(QuickTime, OnlySwipesInTheAskedDirectionCount) {
    struct Case {
        std::vector<glm::vec2> moves;
        Gesture asked;
        int counted;
    };
    const Case cases[] = {
        {{{12, 0}, {5, 0}, {-15, 0}, {20, 0}}, Gesture::Right, 2},
        {{{10, 0}, {0, 10}}, Gesture::Right, 0},  // too short
        {{{0, 15}, {50, 0}, {-50, 0}}, Gesture::Right, 0},
        {{{0, 15}, {50, 0}, {0, -15}}, Gesture::Down, 1},
    };
    auto* touch = SceneObject::New("Touch")->Add<TapwellHandler>();
    for (const Case& test : cases) {
        Begin(test.asked, 0, 0);
        InputBuffer::bIsSwipeEnable = true;
        touch->On_SwipeStart(0);
        for (glm::vec2 move : test.moves) touch->On_Swipe(0, move), touch->On_Swipe(7, -move);
        touch->On_SwipeEnd();
        EXPECT_NEAR(events.InputPercentage(), 0.2f * float(test.counted), 0.001f) << test.moves.size();
    }
    InputBuffer::bIsSwipeEnable = false;
    Begin(Gesture::Tap, 0, 0);
    touch->On_Tap();
    EXPECT_EQ(events.InputPercentage(), 0);
    Destroy(&touch->Object());
}

// The player was walking when the special move began, and still holds the stick.
TEST_F(QuickTime, AThumbThatRestsDoesNotStopTheOtherFromSwiping) {
    SceneObject::New("Touch")->Add<TapwellHandler>();
    Begin(Gesture::Right, 0, 0);
    InputBuffer::bIsSwipeEnable = true;
    engine::Input::FeedFinger(1, FingerPhase::Began, {-400, -200});
    engine::RunFrames(2);
    engine::Input::FeedFinger(2, FingerPhase::Began, {300, 0});
    for (float x : {320.0f, 340.0f, 300.0f, 330.0f}) {
        engine::RunFrames(1);
        engine::Input::FeedFinger(2, FingerPhase::Moved, {x, 0});
    }
    engine::RunFrames(2);
    EXPECT_NEAR(events.InputPercentage(), 0.4f, 0.001f);
    InputBuffer::bIsSwipeEnable = false;
}
