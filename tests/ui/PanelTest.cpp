#include <fmt/format.h>

#include "Test.h"
#include "core/GameClock.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/Widgets.h"
#include "progression/MapEvents.h"
#include "progression/quests/TaskDefinition.h"
#include "screens/frame/PanelNotification.h"
#include "screens/frame/PanelNotificationText.h"
#include "ui/PanelBase.h"
#include "ui/UIGridWrap.h"
#include "ui/events/FightEffectEvents.h"
#include "ui/events/PanelTooltipEvents.h"
#include "ui/events/ScreenOrder.h"
#include "ui/panels/PanelBlocker.h"
#include "ui/panels/PanelConnecting.h"

namespace {

// Records the order of its callbacks.
class RecordingPanel : public PanelBase {
public:
    std::string calls;

protected:
    void InitializePanel() override { calls += "init "; }
    void PrepareEnablePanel(bool) override { calls += "show "; }
    void CompleteEnablePanel() override { calls += "shown "; }
    void PrepareDisablePanel(bool) override { calls += "hide "; }
    void CompleteDisablePanel() override { calls += "hidden "; }
    void RegisterListeners() override { calls += "listen "; }
    void UnRegisterListeners() override { calls += "deaf "; }
    void DestroyPanel() override { calls += "gone "; }
};

class Panels : public testing::Test {
protected:
    void TearDown() override { engine::Reset(); }
    RecordingPanel* Make(PanelBase::PanelTransition transition, float seconds) {
        SceneObject* object = SceneObject::New("panel", &UIRoot::Get().Object());
        object->Add<UIPanel>();
        auto* panel = object->Add<RecordingPanel>();
        panel->trans = transition, panel->delayOn = panel->delayOff = seconds;
        panel->alphaOn = 1;
        panel->Initialize(true);
        panel->calls.clear();
        return panel;
    }
    float SecondsUntil(const PanelBase& panel, bool active) {
        double begin = Time::Unscaled();
        EXPECT_TRUE(RunUntil([&] { return !panel.InTransition() && panel.Active() == active; }, 5));
        return float(Time::Unscaled() - begin);
    }
};

}  // namespace

using Transition = PanelBase::PanelTransition;

TEST_F(Panels, PanelsAppearAndDisappearWithTheirTransition) {
    struct Case {
        Transition transition;
        float showSeconds, hideSeconds;
        bool moves;
    } cases[] = {{Transition::NULL_, 0, 0, true},
                 // Takes longer to appear, because the panel starts moving after 0.1 s.
                 {Transition::TWEEN, 0.6f, 0.5f, true},
                 {Transition::ALPHA, 0.5f, 0.5f, false},
                 {Transition::DELAY, 0.5f, 0.5f, true}};
    for (auto& [transition, showSeconds, hideSeconds, moves] : cases) {
        SCOPED_TRACE(NameOf(transition));
        RecordingPanel* panel = Make(transition, 0.5f);
        EXPECT_FALSE(panel->Object().IsActive());
        panel->Enable(false);
        EXPECT_NEAR(SecondsUntil(*panel, true), showSeconds, 0.06f);
        EXPECT_EQ(panel->calls, "show shown listen ");
        EXPECT_EQ(panel->Get<UIPanel>()->Alpha(), 1);
        panel->Disable(false);
        EXPECT_EQ(panel->calls, transition == Transition::NULL_ ? "show shown listen hide deaf hidden "
                                                                : "show shown listen hide deaf ");
        EXPECT_NEAR(SecondsUntil(*panel, false), hideSeconds, 0.06f);
        EXPECT_FALSE(panel->Object().IsActive());
        EXPECT_EQ(panel->transform().LocalPosition().y, moves ? 4096 : 0);
    }
}

TEST_F(Panels, APanelCanBeHiddenWhileItAppears) {
    for (Transition transition : {Transition::TWEEN, Transition::ALPHA, Transition::DELAY}) {
        RecordingPanel* panel = Make(transition, 0.5f);
        panel->Enable(false);
        engine::RunFrames(5);
        panel->Disable(true);
        engine::RunFrames(120);
        EXPECT_FALSE(panel->Active()) << NameOf(transition);
        EXPECT_EQ(panel->calls, "show hide hidden ");
        panel->Enable(true);
        EXPECT_TRUE(panel->Active());
    }
}

TEST_F(Panels, APageThatWasDisappearingDoesNotReturnWithItsScreen) {
    for (Transition transition : {Transition::TWEEN, Transition::ALPHA, Transition::DELAY}) {
        RecordingPanel *screen = Make(Transition::NULL_, 0), *page = Make(transition, 0.5f);
        page->Object().SetParent(&screen->Object());
        screen->Enable(true), page->Enable(true);
        page->Disable(false), screen->Disable(true);
        engine::RunFrames(60);
        screen->Enable(true);
        EXPECT_FALSE(page->Object().IsActive()) << NameOf(transition);
    }
}

TEST_F(Panels, PanelsFadeWhileTheGameIsPaused) {
    RecordingPanel* panel = Make(Transition::ALPHA, 0.3f);
    Time::SetScale(0);
    panel->Enable(false);
    EXPECT_NEAR(SecondsUntil(*panel, true), 0.3f, 0.05f);
}

// The list has 10,000 rows, but needs only about a dozen objects, however fast it is scrolled.
TEST_F(Panels, ALongListNeedsFewObjects) {
    constexpr int Total = 10000, Rows = 12;
    SceneObject* scroll = SceneObject::New("scroll", &UIRoot::Get().Object());
    scroll->Add<UIPanel>()->SetSize({600, 800});
    scroll->Get<UIPanel>()->SetClipping(true);
    auto* view = scroll->Add<UIScrollView>();
    SceneObject* list = SceneObject::New("list", scroll);
    list->transform.SetLocalPosition({0, 350, 0});
    for (int i = 0; i < Rows; ++i)
        SceneObject::New(fmt::format("{:02}", i), list)->Add<UIWidget>()->SetSize({600, 100});
    auto* grid = list->Add<UIGridWrap>();
    grid->cellHeight = 100;
    std::map<int, int> shown;
    for (int i = 0; i < Rows; ++i) shown[i] = i;
    grid->Init(Rows, 800, {grid, [&](int child, int row) { shown[child] = row; }});
    grid->Reposition(Total, 0);

    auto first = [&] {
        int lowest = Total;
        for (auto& [child, row] : shown) lowest = std::min(lowest, row);
        return lowest;
    };
    UITouch::Down(0, {0, 300});
    UITouch::Move(0, {0, -100});  // drags the list beyond its upper end, so that it springs back
    UITouch::Up(0, {0, -100});
    engine::RunFrames(90);
    EXPECT_EQ(first(), 0);
    view->MoveRelative({0, 500000});
    engine::Frame();
    EXPECT_NEAR(first(), 5000, Rows);
    view->MoveRelative({0, 10000000});
    view->RestrictWithinBounds(true);
    EXPECT_EQ(shown.size(), std::size_t(Rows));
    EXPECT_EQ(list->ChildCount(), std::size_t(Rows));
    EXPECT_EQ(first(), Total - Rows);

    view->MoveRelative({0, -500000});
    engine::Frame();
    grid->Reposition(1, 0);  // only one row is left, as after choosing a filter
    view->ResetPosition();
    const float before = list->Child(0)->transform.Position().y;
    UITouch::Down(0, {0, 300});
    UITouch::Move(0, {0, -100});
    UITouch::Up(0, {0, -100});
    engine::RunFrames(90);
    EXPECT_NEAR(list->Child(0)->transform.Position().y, before, 1);
}

// A text that is too long for two lines scrolls until its end can be seen, with larger text too.
TEST_F(Panels, ALongBannerTextScrollsToItsEnd) {
    constexpr float Room = 440;
    auto* banner = Layout::Create<PanelNotification>("03_UI_Assets/Prefabs/PanelNotification", nullptr);
    ASSERT_TRUE(banner);
    banner->Initialize(true);
    auto* label = banner->Object().FindChild("labelMessageDefault")->Get<UILabel>();
    auto right = [&] { return label->transform().LocalPosition().x + label->LocalRect().right; };
    for (bool isLarger : {false, true})
        for (bool isLong : {false, true}) {
            UILabel::SetLarger(isLarger);
            std::string text = "The Siege: set 23 has begun. Join a battle group within 4 hours!";
            PanelNotificationEvents::AddMessage("a", isLong ? text + " " + text : text, 4, 0);
            PanelNotificationEvents::ShowPendingNotifications();
            engine::RunFrames(20);
            EXPECT_EQ(label->PrintedSize().x > Room, isLong);
            EXPECT_TRUE(RunUntil([&] { return right() <= Room / 2 + 1; }, 15)) << isLarger << isLong;
            ASSERT_TRUE(RunUntil([&] { return !banner->Active(); }, 20));
        }
    UILabel::SetLarger(false);

    const std::string chat = "Who is in for the siege tonight? Bring all the kits that you can spare. ";
    for (int frames : {100, 240}) {  // the long text is withdrawn before it scrolls, and while it scrolls
        PanelNotificationEvents::AddMessage("long", chat + chat + chat, 4, 1);
        PanelNotificationEvents::AddMessage("short", "Ada has joined", 4, 0);
        PanelNotificationEvents::ShowPendingNotifications();
        engine::RunFrames(frames);
        PanelNotificationEvents::Forget("long");
        ASSERT_TRUE(RunUntil([&] { return label->Text() == "Ada has joined"; }, 2));
        engine::RunFrames(120);
        EXPECT_EQ(label->transform().LocalPosition().x, 0) << "the short text must not scroll";
        ASSERT_TRUE(RunUntil([&] { return !banner->Active(); }, 8));
    }
}

TEST_F(Panels, TheBannerShowsImportantMessagesFirst) {
    auto* banner = Layout::Create<PanelNotification>("03_UI_Assets/Prefabs/PanelNotification", nullptr);
    ASSERT_TRUE(banner);
    banner->Initialize(true);
    PanelNotificationEvents::AddMessage("a", "plain", 1, 0);
    PanelNotificationEvents::AddQuestTask("q", "Land 20 blows", "3/20", 0);
    PanelNotificationEvents::AddQuestTask("q", "Land 20 blows", "4/20", 0);
    EXPECT_EQ(PanelNotificationEvents::GetNotificationsWithTag("q").size(), 1u);
    PanelNotificationEvents::ShowPendingNotifications();
    EXPECT_EQ(banner->Shown(), eNotificationType::QUEST);
    EXPECT_TRUE(RunUntil([&] { return banner->Shown() == eNotificationType::DEFAULT; }, 4));
    EXPECT_TRUE(RunUntil([&] { return !banner->Active(); }, 4));
}

// Checks all goals in the local service's events.json, with a large number as progress.
TEST_F(Panels, EveryGoalFitsIntoTheBanner) {
    auto* banner = Layout::Create<PanelNotification>("03_UI_Assets/Prefabs/PanelNotification", nullptr);
    ASSERT_TRUE(banner);
    banner->Initialize(true);
    int goals = 0;
    for (std::string text : engine::Split(*Files::Read(Files::ContentFolder() + "/localservice/events.json"), '"')) {
        text = text.substr(text.find('>') + 1);  // the task comes after this character
        if (text.find('~') == text.npos) continue;
        PanelNotificationEvents::ForgetAll();
        PanelNotificationEvents::AddQuestTask("goal", TaskDefinition(text, eQuestType::NONE).Description(),
                                              "[00FF00]100,000/100,000", 0);
        banner->ShowNotification();
        for (const char* name : {"labelTitleQuest", "labelProgressQuest"}) {
            auto* label = banner->Object().FindChild(name)->Get<UILabel>();
            EXPECT_FALSE(label->Overflows()) << label->Text();
            EXPECT_GE(label->FittedLetterSize(), 20) << label->Text();
        }
        NotificationPause next;
        ASSERT_TRUE(RunUntil([&] { return !banner->Active(); }, 2));
        ++goals;
    }
    EXPECT_GT(goals, 20);
}

TEST_F(Panels, OldMessagesAreNotShown) {
    GameClock::SetTest(1'800'000'000);
    PanelNotificationEvents::AddMessage("others", "Ada has joined", 1, 0);
    PanelNotificationEvents::AddMessage("k_DUE_CASE", "A loot case can be opened", 1, 1);
    PanelNotificationEvents::AddAchievement("own", "Iron Will", "Win ten fights");
    GameClock::SetTest(1'800'000'000 + 3600);
    PanelNotificationEvents::ShowPendingNotifications();
    EXPECT_TRUE(PanelNotificationEvents::GetNotificationsWithTag("others").empty());
    EXPECT_TRUE(PanelNotificationEvents::GetNotificationsWithTag("k_DUE_CASE").empty())
        << "there is no loot case left to open";
    EXPECT_TRUE(PanelNotificationEvents::GetNotificationsWithTag("own").empty());
    GameClock::SetTest(0);
}

TEST_F(Panels, ProgressTowardsAGoalIsReportedAtMostEveryTenMinutes) {
    GameClock::SetTest(1'800'000'000);
    auto* banner = Layout::Create<PanelNotification>("03_UI_Assets/Prefabs/PanelNotification", nullptr);
    ASSERT_TRUE(banner);
    banner->Initialize(true);
    auto waiting = [] { return PanelNotificationEvents::GetNotificationsWithTag("OnTheWay").size(); };
    PanelNotificationEvents::AddQuestProgress("Win 10 fights", "3/10", 70);
    PanelNotificationEvents::AddQuestProgress("Land 20 blows", "17/20", 15);
    PanelNotificationEvents::AddQuestProgress("Land 20 blows", "18/20", 10);
    PanelNotificationEvents::AddQuestProgress("Open 5 cases", "1/5", 80);
    EXPECT_EQ(waiting(), 1u);
    PanelNotificationEvents::ShowPendingNotifications();
    EXPECT_EQ(banner->Object().FindChild("labelTitleQuest")->Get<UILabel>()->Text(), "Land 20 blows");
    EXPECT_EQ(banner->Object().FindChild("labelProgressQuest")->Get<UILabel>()->Text(), "18/20");
    EXPECT_TRUE(RunUntil([&] { return !banner->Active(); }, 8));
    PanelNotificationEvents::AddQuestProgress("Land 20 blows", "19/20", 5);
    EXPECT_EQ(waiting(), 0u) << "progress was reported a moment ago";
    GameClock::SetTest(1'800'000'000 + 600);
    PanelNotificationEvents::AddQuestProgress("Land 20 blows", "19/20", 5);
    EXPECT_EQ(waiting(), 1u);
    PanelNotificationEvents::AddQuestTask("blows", "Land 20 blows", "+10", 0);
    EXPECT_EQ(waiting(), 0u) << "the goal was reached";
    GameClock::SetTest(0);
}

TEST_F(Panels, ReachedGoalsAreReportedTogetherAndAgainIfInterrupted) {
    auto* banner = Layout::Create<PanelNotification>("03_UI_Assets/Prefabs/PanelNotification", nullptr);
    ASSERT_TRUE(banner);
    banner->Initialize(true);
    for (const char* goal : {"Land 20 blows", "Win 3 fights", "Open 2 cases"})
        PanelNotificationEvents::AddQuestTask(goal, goal, "+10", 0);
    PanelNotificationEvents::ShowPendingNotifications();
    EXPECT_EQ(banner->Object().FindChild("labelTitleQuest")->Get<UILabel>()->Text(), "Several goals reached");
    auto tellsAgainAfter = [&](int frames) {
        engine::RunFrames(frames);
        {
            NotificationPause fight;
            EXPECT_TRUE(RunUntil([&] { return !banner->Active(); }, 2));
        }
        return !PanelNotificationEvents::GetNotificationsWithTag("Land 20 blows").empty();
    };
    EXPECT_TRUE(tellsAgainAfter(50)) << "the player had no time to read it";
    MapEvents::OnFightEnds();
    EXPECT_TRUE(PanelNotificationEvents::GetNotificationsWithTag("Land 20 blows").empty());
    PanelNotificationEvents::AddQuestTask("Land 20 blows", "Land 20 blows", "+10", 0);
    PanelNotificationEvents::ShowPendingNotifications();
    EXPECT_TRUE(tellsAgainAfter(50));
    PanelNotificationEvents::ShowPendingNotifications();
    EXPECT_FALSE(tellsAgainAfter(50)) << "an interrupted message must be repeated only once";
    PanelNotificationEvents::AddQuestTask("Land 20 blows", "Land 20 blows", "+10", 0);
    PanelNotificationEvents::ShowPendingNotifications();
    EXPECT_FALSE(tellsAgainAfter(110)) << "the player has read it";
}

TEST_F(Panels, AFightReportThatWasSeenIsNotRepeatedAfterTheNextFight) {
    auto* banner = Layout::Create<PanelNotification>("03_UI_Assets/Prefabs/PanelNotification", nullptr);
    ASSERT_TRUE(banner);
    banner->Initialize(true);
    for (bool isSeen : {false, true}) {
        int read = 0;
        PanelNotificationEvents::AddFightReport("left with 20% health", [&] { ++read; });
        PanelNotificationEvents::ShowPendingNotifications();
        engine::RunFrames(isSeen ? 90 : 30);
        {
            NotificationPause fight;
            EXPECT_TRUE(RunUntil([&] { return !banner->Active(); }, 2));
        }
        EXPECT_TRUE(PanelNotificationEvents::TellsAboutPlayer()) << "the player hasn't read all of it";
        MapEvents::OnFightEnds();
        EXPECT_EQ(PanelNotificationEvents::TellsAboutPlayer(), !isSeen);
        EXPECT_EQ(read, isSeen);
        PanelNotificationEvents::ForgetAll();
    }
}

TEST_F(Panels, NothingAppearsDuringTheKnockOut) {
    FightEffectEvents::OnLastBlow(nullptr, 1);
    for (eLayer layer : {eLayer::NEWS, eLayer::OFFER, eLayer::LESSON, eLayer::POPUP}) EXPECT_FALSE(MayShow(layer));
    engine::RunFrames(70);
    EXPECT_TRUE(MayShow(eLayer::NEWS));
}

TEST_F(Panels, FloatingTextsAppearOneAfterTheOther) {
    auto* panel = Layout::Create<PanelNotificationText>("03_UI_Assets/Prefabs/PanelNotificationText", nullptr);
    ASSERT_TRUE(panel);
    panel->Initialize(true);
    auto text = [&] { return panel->Object().GetInChildren<UILabel>(true)->Text(); };
    PanelNotificationTextEvents::AttemptShowText("first", 1);
    engine::Frame();
    PanelNotificationTextEvents::AttemptShowText("second", 1);
    for (const char* again : {"third", "first", "second"}) PanelNotificationTextEvents::AttemptShowText(again, 1);
    EXPECT_EQ(text(), "first");
    EXPECT_TRUE(RunUntil([&] { return text() == "third"; }, 1.5f));
    EXPECT_TRUE(RunUntil([&] { return text() == "second"; }, 1.5f));
    PanelNotificationTextEvents::FlushPendingNotifications();
    EXPECT_TRUE(RunUntil([&] { return !panel->Active(); }, 1.5f));
    EXPECT_EQ(text(), "second");

    bool isTrue = true;
    PanelNotificationTextEvents::AttemptShowText("nobody stands", 5, [&] { return isTrue; });
    engine::RunFrames(60);
    EXPECT_TRUE(panel->Active());
    isTrue = false;
    EXPECT_TRUE(RunUntil([&] { return !panel->Active(); }, 0.5f)) << "the text is no longer true";

    PanelNotificationTextEvents::AttemptShowText("the last page's", 1);
    engine::RunFrames(50);
    Make(Transition::TWEEN, 2)->Enable(false);
    PanelNotificationTextEvents::AttemptShowText("the next page's", 1);
    engine::RunFrames(55);  // the first text has ended, and the second waits until the new page has stopped moving
    PanelNotificationTextEvents::AttemptShowText("another", 1);
    for (const char* one : {"the next page's", "another"})
        EXPECT_TRUE(RunUntil([&] { return panel->Active() && text() == one; }, 1.5f)) << one;
}

TEST_F(Panels, OtherMessagesWaitUntilATooltipHasBeenRead) {
    auto* bubble = Layout::Create("03_UI_Assets/Prefabs/PanelTooltip", nullptr)->Get<PanelBase>();
    bubble->Initialize(true);
    SceneObject* first = SceneObject::New("first", &UIRoot::Get().Object());
    SceneObject* other = SceneObject::New("other", &UIRoot::Get().Object());
    auto tell = [](SceneObject* about, const char* text) {
        PanelTooltipEvents::AttemptShowTooltip(about, 0, text, 0, 300, 0, 1);
    };
    auto* drawn = bubble->Object().FindChild("widgetTooltip")->Get<UIWidget>();
    tell(first, "This one");
    engine::RunFrames(40);
    EXPECT_FALSE(MayShow(eLayer::NEWS) || MayShow(eLayer::OFFER) || MayShow(eLayer::LESSON));
    EXPECT_TRUE(MayShow(eLayer::POPUP)) << "popups that the player opens must not wait";
    tell(first, "This one");
    engine::RunFrames(2);
    EXPECT_GT(drawn->Alpha(), 0.9f) << "repeating the tooltip must not make it blink";
    EXPECT_TRUE(PanelTooltipEvents::Leave());
    engine::RunFrames(3);
    EXPECT_FALSE(PanelTooltipEvents::Leave()) << "the tooltip must be closed by now";
    tell(other, "That one, about which there is more to say");
    engine::RunFrames(120);
    EXPECT_TRUE(PanelTooltipEvents::IsActive() && drawn->Alpha() > 0.9f)
        << "closing the first tooltip must not close the second";
    EXPECT_TRUE(RunUntil([] { return MayShow(eLayer::NEWS); }, 3));
}

TEST_F(Panels, ATooltipDisappearsWithItsTarget) {
    Layout::Create("03_UI_Assets/Prefabs/PanelTooltip", nullptr)->Get<PanelBase>()->Initialize(true);
    for (int follow : {1, 2})
        for (bool isHidden : {true, false}) {
            SceneObject* target = SceneObject::New("target", &UIRoot::Get().Object());
            PanelTooltipEvents::AttemptShowTooltip(target, follow, "Of this", 0, 300, 0, 5);
            engine::RunFrames(40);
            ASSERT_TRUE(PanelTooltipEvents::IsActive());
            if (isHidden) target->SetActive(false);
            else engine::Destroy(target);
            engine::RunFrames(3);
            EXPECT_FALSE(PanelTooltipEvents::IsActive()) << follow << (isHidden ? " hidden" : " gone");
        }
}

TEST_F(Panels, TheWaitingOverlayIsShownOrHiddenAsLastRequested) {
    auto* overlay = Layout::Create<PanelConnecting>("03_UI_Assets/Prefabs/PanelConnect", &UIRoot::Get().Object());
    overlay->Initialize(true);
    auto settled = [&](bool shown) {
        return RunUntil([&] { return !overlay->InTransition() && overlay->Object().IsActive() == shown; }, 1);
    };
    for (int frames : {0, 1, 5, 60}) {
        PanelConnectingEvents::OnDisplayConnectEvent("");
        engine::RunFrames(frames);
        PanelConnectingEvents::OnHideConnectEvent();
        engine::RunFrames(2);
        EXPECT_TRUE(settled(false)) << frames;
    }
    PanelConnectingEvents::OnDisplayConnectEvent("");
    EXPECT_TRUE(settled(true));
    PanelConnectingEvents::OnHideConnectEvent();
    engine::RunFrames(3);
    PanelConnectingEvents::OnDisplayConnectEvent("");
    engine::RunFrames(30);
    EXPECT_TRUE(settled(true)) << "the overlay was requested again while it disappeared";
    engine::RunFrames(600);
    EXPECT_TRUE(settled(true)) << "another member's change may take this long";
    ExpectError("no request is under way");
    engine::RunFrames(200);
    EXPECT_TRUE(settled(false)) << "the overlay must hide itself if no request is running";
    PanelConnectingEvents::OnDisplayConnectEvent("");
    engine::Destroy(&overlay->Object());
    engine::RunFrames(2);
    EXPECT_FALSE(PanelConnectingEvents::isActive) << "the overlay was destroyed with its scene";
}

// If the blocker kept its old size, touches at the window's edges would reach the screen behind it.
TEST_F(Panels, TheBlockerCoversTheWindowAfterAResize) {
    UIRoot::SetScreen(1440, 1080);
    auto* blocker = Layout::Create<PanelBlocker>("03_UI_Assets/Prefabs/PanelBlocker", &UIRoot::Get().Object());
    blocker->Initialize(true);
    blocker->Enable(true);
    UIRoot::SetScreen(2340, 1080);
    EXPECT_GE(blocker->Object().FindChild("widgetBlock")->Get<UIWidget>()->Width(), UIRoot::Screen().x);
    UIRoot::SetScreen(1920, 1080);
}
