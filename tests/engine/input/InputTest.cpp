/*
 * Feeds key and finger events and checks what the frames make of them. Fed events wait until the
 * next frame, which applies them all together and tells the listeners. The state then holds for
 * that one frame, so a test must run a frame between feeding and asking.
 */
#include "engine/input/Input.h"

#include "Test.h"

TEST(Input, AKeyPressBetweenTwoFramesIsNotLost) {
    Input::FeedKey(Key::F1, true);
    Input::FeedKey(Key::F1, false);
    EXPECT_FALSE(Input::WasPressed(Key::F1));
    engine::Frame();
    EXPECT_TRUE(Input::WasPressed(Key::F1) && Input::WasReleased(Key::F1) && !Input::IsHeld(Key::F1));
    engine::Frame();
    EXPECT_FALSE(Input::WasPressed(Key::F1) || Input::WasReleased(Key::F1));
}

TEST(Input, SeveralFingersAreTrackedSeparately) {
    std::vector<std::pair<int, FingerPhase>> told;
    struct : engine::Tracked {
    } listener;
    Input::OnFinger.Add(&listener, [&](const Finger& finger) { told.emplace_back(finger.id, finger.phase); });
    Input::FeedFinger(0, FingerPhase::Began, {-400, -200});
    Input::FeedFinger(1, FingerPhase::Began, {400, -200});
    Input::FeedFinger(0, FingerPhase::Moved, {-350, -180});
    engine::Frame();
    ASSERT_EQ(Input::Fingers().size(), 2u);
    // The finger began and moved before the same frame. Began wins over Moved, but the movement
    // still counts: from (-400, -200) to (-350, -180) is (50, 20).
    EXPECT_EQ(Input::FindFinger(0)->phase, FingerPhase::Began);
    EXPECT_EQ(Input::FindFinger(0)->delta, glm::vec2(50, 20));
    Input::FeedFinger(1, FingerPhase::Ended, {400, -200});
    engine::Frame();
    EXPECT_EQ(Input::FindFinger(1)->phase, FingerPhase::Ended);
    EXPECT_EQ(Input::FindFinger(0)->phase, FingerPhase::Held);
    Input::ReleaseAll();  // as if the window had lost the focus
    engine::Frame();
    // The first frame still shows the finger as ended, the second removes it.
    engine::Frame();
    EXPECT_TRUE(Input::Fingers().empty());
    using enum FingerPhase;
    // Listeners get every single event in the order of feeding, even those that one frame merges,
    // and ReleaseAll gives the held finger 0 an Ended of its own.
    std::vector<std::pair<int, FingerPhase>> expected = {{0, Began}, {1, Began}, {0, Moved}, {1, Ended}, {0, Ended}};
    EXPECT_EQ(told, expected);
}
