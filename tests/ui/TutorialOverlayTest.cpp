#include "Test.h"
#include "Ui.h"
#include "config/Localization.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/Widgets.h"
#include "screens/fight/PanelIngameTutorial.h"
#include "screens/tutorial/PanelTutorial.h"
#include "ui/UISounds.h"

namespace {

class TutorialOverlay : public testing::Test {
protected:
    TutorialOverlay() {
        panel = Layout::Create<PanelTutorial>("03_UI_Assets/Prefabs/PanelTutorial", &UIRoot::Get().Object());
        panel->Initialize(true);
        PanelTutorialEvents::OnTutorialEnableEvent(true, false, false);
    }
    ~TutorialOverlay() override { engine::Reset(); }
    PanelTutorial* panel;
    Ui ui;
};

}  // namespace

TEST_F(TutorialOverlay, TheFirstTapCompletesATextAndTheSecondContinues) {
    Localization::Merge("Key,English\nk_HELLO,\"Hello there, you. Come on!\"\nk_GO,Go.\n");
    bool told = false;
    PanelTutorialEvents::OnTutorialTextEvent({"k_HELLO", "k_GO"}, true, [&] { told = true; });
    RunUntil([] { return false; }, 0.4f);
    EXPECT_EQ(ui.Text("PanelTutorial", "labelTutorial"), "Hello there, you. Come on!");
    EXPECT_FALSE(ui.CanPress("PanelTutorial", "labelContinue"));
    ui.Press("PanelTutorial", "OnButton_Skip");  // shows the whole text at once
    RunUntil([] { return false; }, 1);
    EXPECT_EQ(ui.Text("PanelTutorial", "labelTutorial"), "Hello there, you. Come on!");
    ui.Press("PanelTutorial", "OnButton_Skip");
    RunUntil([] { return false; }, 1);
    EXPECT_EQ(ui.Text("PanelTutorial", "labelTutorial"), "Go.");
    EXPECT_FALSE(told);
    ui.Press("PanelTutorial", "OnButton_Skip");
    EXPECT_TRUE(RunUntil([&] { return told; }, 0.2f));

    // A tutorial step without a text must continue, too.
    told = false;
    PanelTutorialEvents::OnTutorialTextEvent({}, true, [&] { told = true; });
    EXPECT_TRUE(RunUntil([&] { return told; }, 1));
}

TEST_F(TutorialOverlay, ATouchBesideThePointingHandPlaysASound) {
    Localization::Merge("Key,English\nk_OPEN,Open it.\n");
    PanelTutorialEvents::OnTutorialContinueEvent(false);
    PanelTutorialEvents::OnTutorialTextEvent({"k_OPEN"}, true, {});
    PanelTutorialEvents::OnTutorialInputEvent("Default", glm::vec3(0), true);
    RunUntil([] { return false; }, 2);
    bool isHeard = false;
    UISounds::OnPlay.Add(panel, [&](auto&, bool) { isHeard = true; });
    ui.Press("PanelTutorial", "OnButton_Skip");
    EXPECT_TRUE(isHeard);
}

TEST_F(TutorialOverlay, AWidgetLiftedAboveTheTutorialReturnsToItsPlace) {
    SceneObject* list = SceneObject::New("list", &UIRoot::Get().Object());
    SceneObject* button = SceneObject::New("button", list);
    list->transform.SetLocalPosition({100, 0, 0});
    button->transform.SetLocalPosition({0, 50, 0});
    PanelTutorialEvents::OnTutorialWidgetEvent(button, true, false);
    EXPECT_EQ(button->Parent(), &panel->Object());
    EXPECT_EQ(button->transform.Position(), UIRoot::Get().transform().ToWorld({100, 50, 0}));
    PanelTutorialEvents::OnTutorialWidgetEvent(button, false, false);
    EXPECT_EQ(button->Parent(), list);
    EXPECT_EQ(button->transform.LocalPosition(), glm::vec3(0, 50, 0));
}

TEST(FightGuide, TheTextNeverCrossesTheScreensEdge) {
    auto* panel =
        Layout::Create<PanelIngameTutorial>("03_UI_Assets/Prefabs/PanelIngameTutorial", &UIRoot::Get().Object());
    panel->Initialize(true);
    panel->Enable(true);
    SceneObject* box = panel->Object().FindChild("SpWidgetTutorial")->FindChild("widgetTutorial");
    for (auto [asked, shown] : {std::pair(glm::vec3(100, -150, 0), glm::vec3(100, -150, 0)),
                                std::pair(glm::vec3(700, 50, 0), glm::vec3(490, 50, 0))}) {
        PanelIngameTutorialEvents::OnRIPOFFTutorialTweenPosEvent(asked);
        RunUntil([] { return false; }, 0.5f);
        glm::vec3 place = UIRoot::Get().transform().ToLocal(box->transform.Position());
        EXPECT_NEAR(place.x, shown.x, 1);
        EXPECT_NEAR(place.y, shown.y, 1);
    }
    engine::Reset();
}

TEST(FightGuide, TheTextDoesNotCoverTheNameOfASpecialMove) {
    auto create = [](const char* name) { return Layout::Create(name, &UIRoot::Get().Object()); };
    SceneObject* text = create("03_UI_Assets/Prefabs/PanelIngameTutorial")->FindChild("SpWidgetTutorial");
    SceneObject* bar = create("03_UI_Assets/Prefabs/Game/PanelGameCinematic")->FindChild("_lower");
    engine::RunFrames(1);
    auto edge = [](SceneObject* of, float side) {
        return UIRoot::Get().transform().ToLocal(of->transform.Position()).y + side * of->Get<UIWidget>()->Size().y / 2;
    };
    EXPECT_GE(edge(text, -1), edge(bar, 1));
    engine::Reset();
}
