#include "Test.h"
#include "engine/base/Random.h"
#include "engine/input/Input.h"
#include "engine/resources/Settings.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/FightHands.h"
#include "fight/match/MatchKinds.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingExchange.h"
#include "fight/ring/RingMatch.h"
#include "screens/fight/ring/PanelGameInput.h"

namespace {

using engine::Key;

struct Case {
    eMatchType match;
    const char* lesson;
    Key key;
    float theirHealth = 1;
    eButton theirMove = eButton::MAX;  // pressed for the opponent, besides what its AI does
};

// Leaves only one lesson to be taught.
void LeaveToLearn(const Case& c) {
    for (const char* lesson : {"ANSWER", "PIN", "SUBMIT", "THROW", "GRAB", "STRIKE", "CHARGE"})
        Settings::SetBool(std::string("told_k_RING_LEARN_") + lesson, std::string_view(lesson) != c.lesson);
    Settings::SetBool("told_rules_" + std::string(NameOf(c.match)), std::string_view("RULES") != c.lesson);
}

FightSetup SetupOf(const Case& c) {
    LeaveToLearn(c);
    FightSetup setup;
    setup.matchType = c.match, setup.aiDifficulty = 75, setup.playerLevel = 10;
    return setup;
}

// A fight with the panel that teaches, against an AI that fights.
struct TaughtFight {
    explicit TaughtFight(const Case& c)
        : fight({HeadlessFight::Robot()}, {HeadlessFight::Robot()}, SetupOf(c), FightHands::Nothing()) {
        while (!RingMatch::Current()) fight.Step();
        hands = Layout::Create<PanelGameInput>("03_UI_Assets/Prefabs/Game/PanelGameInput", &UIRoot::Get().Object());
        hands->Initialize(true);
        hands->Enable(true);
    }
    ~TaughtFight() { Destroy(&hands->Object()); }
    void Hold(Key key, int frames) {
        engine::Input::FeedKey(key, true);
        while (frames-- > 0) fight.Step();
        engine::Input::FeedKey(key, false);
    }
    void SetHealth(ControlsScript& robot, float share) {
        ZELTHealthManager& health = *robot.Robot().m_HealthManager;
        health.SetCurrentHealth(health.FullHealth() * share);
    }

    HeadlessFight fight;
    PanelGameInput* hands = nullptr;
};

}  // namespace

// A player who does what the lesson says succeeds, at once or after a while, and isn't hit meanwhile.
TEST(RingLesson, TheMoveThatALessonAsksForWorks) {
    using enum eMatchType;
    const Case cases[] = {{ELIMINATION, "GRAB", Key::U},
                          {ELIMINATION, "PIN", Key::U, 0.1f},
                          {SUBMISSION, "SUBMIT", Key::U, 0.001f},
                          {MELEE, "THROW", Key::I, 0.001f},
                          {LADDER, "ANSWER", Key::Space, 1, eButton::MOVE_3},
                          {SPECIAL_8, "STRIKE", Key::J, 1, eButton::CHARGE},
                          {SPECIAL_9, "CHARGE", Key::K}};
    int seed = 0;
    for (const Case& c : cases)
        for (int late : {1, 60, 300}) {
            SCOPED_TRACE(fmt::format("{} {} after {} frames", NameOf(c.match), c.lesson, late));
            Random::Game.Seed(unsigned(++seed));
            TaughtFight taught(c);
            RingMatch& match = *RingMatch::Current();
            for (int frame = 0; frame < 6000 && !match.Lesson().IsAsking(); ++frame) {
                taught.SetHealth(match.Player(), 1), taught.SetHealth(match.Opponent(), c.theirHealth);
                match.Player().Energy().fillEnergy();
                if (frame % 90 == 0 && c.key != Key::J) match.Player().Press(eButton::TAP);
                if (c.theirMove != eButton::MAX) match.Opponent().Energy().fillEnergy();
                if (c.theirMove != eButton::MAX) match.Opponent().Press(c.theirMove);
                taught.fight.Step();
            }
            ASSERT_TRUE(match.Lesson().IsAsking());
            float mine = match.Player().Health(), theirs = match.Opponent().Health();
            taught.Hold(Key::None, late);
            EXPECT_TRUE(match.Lesson().IsAsking()) << "the lesson waits for the player";
            taught.Hold(c.key, 12);
            bool hasHeld = false;
            for (int left = 2000; left > 0 && match.Lesson().IsOn() && !match.IsDecided(); --left) {
                hasHeld = hasHeld || match.Exchange().Holder() == &match.Player();
                if (left % 12 == 0) match.Player().Press(eButton::TAP);
                taught.fight.Step();
            }
            EXPECT_TRUE(!match.Lesson().IsOn() || match.IsDecided()) << "even if the player hammers the keys";
            EXPECT_EQ(hasHeld, c.key != Key::J);
            EXPECT_EQ(match.Player().Health(), mine);
            EXPECT_LT(match.Opponent().Health(), theirs);
        }
}

// The player leaps back before anybody could have read the lesson.
TEST(RingLesson, APressBeforeTheLessonCouldBeReadPostponesIt) {
    TaughtFight taught({eMatchType::SPECIAL_9, "CHARGE", Key::K});
    RingMatch& match = *RingMatch::Current();
    auto waitUntilAsked = [&] {
        for (int left = 6000; left > 0 && !match.Lesson().IsAsking(); --left) {
            taught.SetHealth(match.Player(), 1);
            if (left % 90 == 0) match.Player().Press(eButton::TAP);
            taught.fight.Step();
        }
        return match.Lesson().IsAsking();
    };
    ASSERT_TRUE(waitUntilAsked());
    taught.Hold(Key::A, 4);
    taught.fight.Step();
    EXPECT_FALSE(match.Lesson().IsOn());
    EXPECT_EQ(match.Player().Robot().GetState(), CharacterState::DashBackward);  // even with the ropes behind the robot
    EXPECT_TRUE(waitUntilAsked());
}

// When the opponent has no health left, the screen says how to end the fight. That must work for a player who reads it
// first, even if the opponent lay on the floor meanwhile.
TEST(RingLesson, TheAdviceToEndTheFightWorks) {
    using enum eMatchType;
    const std::pair<eMatchType, Key> cases[] = {{SUBMISSION, Key::U},  {SUBMISSION, Key::I}, {SUBMISSION, Key::K},
                                                {ELIMINATION, Key::K}, {MELEE, Key::I},      {SPECIAL_8, Key::I}};
    constexpr int reads = 14;
    int seed = 0;
    for (auto [kind, key] : cases)
        for (bool isFloored : {false, true}) {
            SCOPED_TRACE(fmt::format("{} {} {}", NameOf(kind), NameOf(key), isFloored));
            Random::Game.Seed(unsigned(++seed));
            TaughtFight taught({kind, "nothing", key});
            RingMatch& match = *RingMatch::Current();
            SceneObject* words = taught.hands->Object().FindChild("objAnswer");
            taught.SetHealth(match.Opponent(), 0), match.Player().Energy().fillEnergy();
            if (isFloored) match.Opponent().StandUp(1);
            for (int left = 600; left > 0 && !words->IsActiveInScene(); --left) taught.fight.Step();
            ASSERT_TRUE(words->IsActiveInScene());
            EXPECT_NE(match.Opponent().Role(), eRingRole::Down);
            taught.Hold(Key::None, reads);
            taught.Hold(key, key == Key::K ? 20 : 3);
            for (int left = 600; left > 0 && !match.IsDecided() && !match.Exchange().IsPinning(); --left)
                taught.fight.Step();
            EXPECT_TRUE(match.IsDecided() || match.Exchange().IsPinning());
            EXPECT_EQ(match.Player().Health(), 1);
        }
}

// The key that the rules name closes them as soon as it can have been seen. Other keys may have been meant for the
// fight, so they close the rules only after a while.
TEST(RingLesson, OnePressClosesTheRules) {
    for (Key key : {Key::J, Key::Space}) {
        TaughtFight taught({eMatchType::MELEE, "RULES", key});
        struct : engine::Tracked {
        } eyes;
        PanelGameNotificationEvents::OnWordEvent.Add(&eyes, [](int, const std::string& word, bool) {
            ADD_FAILURE() << "the press was not meant for the fight: " << word;
        });
        taught.Hold(Key::None, 2);
        taught.Hold(key, 3);
        ASSERT_TRUE(RingMatch::Current()->Lesson().IsAsking());
        taught.Hold(Key::None, 30);
        taught.Hold(key, 3);
        EXPECT_EQ(RingMatch::Current()->Lesson().IsAsking(), key == Key::J);
        taught.Hold(Key::None, 70);
        if (key == Key::J) taught.Hold(key, 3);
        EXPECT_FALSE(RingMatch::Current()->Lesson().IsAsking());
        EXPECT_EQ(RingMatch::Current()->Player().Blows(), 0);
    }
}

// A lesson would interrupt what the player is doing. And a move that the player has already made needs no lesson.
TEST(RingLesson, NoLessonInterruptsAMoveOrTeachesAKnownOne) {
    struct {
        const char* name;
        Key held;
        bool hasGrabbed, isTaught;
        eButton waits = eButton::MAX;  // a press that waits until the opponent stands
    } cases[] = {{"new", Key::None, false, true},
                 {"holds a key", Key::K, false, false},
                 {"knows", Key::None, true, false},
                 {"has pressed", Key::None, false, false, eButton::MOVE_3}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        TaughtFight taught({eMatchType::ELIMINATION, "GRAB", Key::U});
        RingMatch& match = *RingMatch::Current();
        match.Player().Energy().fillEnergy();
        if (c.hasGrabbed) taught.Hold(Key::U, 3);
        if (c.held != Key::None) engine::Input::FeedKey(c.held, true);
        if (c.waits != eButton::MAX)
            match.Opponent().StandUp(), taught.Hold(Key::None, 50), match.Player().Press(c.waits);
        bool isTaught = false;
        for (int left = 900; left > 0 && !isTaught; --left) {
            match.Player().Energy().fillEnergy(), taught.SetHealth(match.Player(), 1);
            taught.fight.Step();
            isTaught = match.Lesson().IsAsking();
        }
        engine::Input::FeedKey(c.held, false);
        EXPECT_EQ(isTaught, c.isTaught);
    }
}

// The throw wins at once. If it were taught earlier, it would end the player's first melee.
TEST(RingLesson, TheThrowIsNotTaughtWhileTheOpponentHasHealthLeft) {
    TaughtFight taught({eMatchType::MELEE, "THROW", Key::I});
    RingMatch& match = *RingMatch::Current();
    for (int left = 900; left > 0; --left) {
        match.Player().Energy().fillEnergy();
        for (ControlsScript* robot : {&match.Player(), &match.Opponent()}) taught.SetHealth(*robot, 0.2f);
        taught.fight.Step();
        ASSERT_FALSE(match.Lesson().IsAsking());
    }
}
