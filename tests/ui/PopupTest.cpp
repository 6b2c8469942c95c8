#include "Test.h"
#include "Ui.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UITouch.h"
#include "engine/widgets/Widgets.h"
#include "screens/frame/MainButton.h"
#include "screens/frame/UIManager.h"
#include "tester/Walkthrough.h"
#include "ui/PanelPopupOk.h"
#include "ui/PanelPopupYesNo.h"

namespace {

struct Answers : engine::Tracked {
    std::vector<std::string> all;
    PopupCallback Listen() {
        return PopupCallback(this, [this](const std::string& tag, PopupButtonClick button, PopUpBase*) {
            all.push_back(tag + ":" + std::string(NameOf(button)));
        });
    }
    std::string Last() const { return all.empty() ? "" : all.back(); }
};

class Popups : public testing::Test {
protected:
    void SetUp() override { manager = SceneObject::New("PopupManager")->Add<PopupManager>(); }
    void TearDown() override { engine::Reset(); }

    PanelPopupYesNo* Question(const std::string& tag) {
        auto* popup = manager->ActivatePopUp<PanelPopupYesNo>("PanelPopupYesNo", tag, answers.Listen());
        popup->ShowPopup("Title " + tag, "Body", false, true);
        return popup;
    }
    PanelPopupOk* Message(const std::string& tag) {
        auto* popup = manager->ActivatePopUp<PanelPopupOk>("PanelPopupOk", tag, answers.Listen());
        popup->ShowPopup("Title " + tag, "Body", "Go", true);
        return popup;
    }
    void Settle() { engine::RunFrames(30); }

    PopupManager* manager = nullptr;
    Answers answers;
    Ui ui;
};

}  // namespace

TEST_F(Popups, APopupWithoutACallbackClosesWithItsButton) {
    Ref<PopUpBase> popup = PopupManager::Ask("PanelPopupOk", "", {.title = "News", .body = "Read", .center = "OK"});
    Settle();
    ui.Press("PanelPopupOk", "OnButton_Center");
    EXPECT_FALSE(popup);
    popup = PopupManager::Ask("PanelPopupOk", "", {.title = "News", .body = "Read", .closeButton = true});
    Settle();
    ui.Press("PanelPopupOk", "OnButton_Close");
    EXPECT_FALSE(manager->PopupActive());
    PopupManager::Ask("PanelPopupOk", "", {.title = "News", .body = "Read"});
    Settle();
    ui.Press("PanelPopupOk", "OnButton_Center");
    EXPECT_FALSE(manager->PopupActive()) << "a popup must always have a button";
}

TEST_F(Popups, PopupsAppearInOrderAndCallbacksGetTheirTagAndButton) {
    Ref<PopUpBase> first = Question("first"), second = Message("second");
    Settle();
    EXPECT_EQ(manager->ActivePopup(), first.Get());
    EXPECT_FALSE(second->Active());
    EXPECT_EQ(ui.Text("PanelPopupYesNo", "labelTitle"), "Title first");

    ui.Press("PanelPopupYesNo", "OnButton_Right");
    EXPECT_EQ(answers.Last(), "first:RightButtonClick");
    EXPECT_TRUE(first) << "the callback has to close the popup";
    first->ClosePopup(true);
    EXPECT_FALSE(first);
    Settle();
    EXPECT_TRUE(second->Active());
    ui.Press("PanelPopupOk", "OnButton_Close");
    EXPECT_EQ(answers.Last(), "second:CloseButtonClick");
    EXPECT_FALSE(manager->PopupActive());
}

TEST_F(Popups, AForcedPopupCoversThoseOfTheSameOrLowerPriority) {
    struct Case {
        float shown, forced;
        bool overtakes;
    } cases[] = {{5, 5, true}, {5, 4, false}, {5, 3, false}, {5, 9, true}};
    for (auto& [shownRank, forcedRank, overtakes] : cases) {
        Ref<PopUpBase> shown = Question("shown");
        shown->priorityOrder = shownRank;
        Ref<PopUpBase> forced = Message("forced");
        forced->priorityOrder = forcedRank;
        // A popup whose layout sets forceOrderbyPriority sorts the queue when it appears. Here, SortByPriority does
        // that.
        EXPECT_EQ(manager->ActivePopup(), shown.Get());
        manager->SortByPriority();
        EXPECT_EQ(manager->ActivePopup() == forced.Get(), overtakes) << shownRank << " against " << forcedRank;
        Settle();
        while (manager->PopupActive()) manager->DeactivatePopup();
    }
}

TEST_F(Popups, PopupsCoveredByAQuestionReturnInOrder) {
    Question("lowest");
    Ref<PopUpBase> middle = Message("middle");
    manager->SortByPriority();
    ASSERT_EQ(manager->ActivePopup(), middle.Get());
    PopupManager::Ask("PanelPopupYesNo", "asked", {.inFront = true});
    ASSERT_EQ(manager->ActivePopup()->callbackTag, "asked");
    manager->DeactivatePopup();
    EXPECT_EQ(manager->ActivePopup(), middle.Get());
}

TEST_F(Popups, ThePopupDecidesWhatTheBackKeyDoes) {
    Question("quiet");
    EXPECT_TRUE(manager->AttemptClosePopup());
    EXPECT_TRUE(answers.all.empty());
    EXPECT_FALSE(manager->PopupActive());

    Question("told")->callbackOnEscape = true;
    EXPECT_TRUE(manager->AttemptClosePopup());
    EXPECT_EQ(answers.Last(), "told:CloseButtonClick");

    int toasts = 0;
    UIManager::OnMenuShowToastEvent.Add(&answers, [&] { ++toasts; });
    Question("held")->restrictBackbutton = true;
    EXPECT_TRUE(manager->AttemptClosePopup());
    EXPECT_EQ(toasts, 1);
    EXPECT_TRUE(manager->PopupActive());
    manager->DeactivatePopup();
    EXPECT_FALSE(manager->AttemptClosePopup()) << "there is no popup";
}

// If the player was about to press something else, the popup must not catch that press. A popup that the player has
// opened reacts at once.
TEST_F(Popups, APopupThatAppearsByItselfIgnoresPressesAtFirst) {
    for (bool isOpenedByPlayer : {false, true}) {
        auto open = [&] { Message("news"); };
        if (isOpenedByPlayer) engine::UITouch::Send(&manager->Object(), open);
        else open();
        engine::RunFrames(20);  // long enough for the popup to appear
        EXPECT_EQ(Walkthrough::Press("PanelPopupOk", "OnButton_Center").empty(), isOpenedByPlayer);
        EXPECT_EQ(answers.all.size(), isOpenedByPlayer ? 2u : 0u);
        engine::RunFrames(20);
        if (!isOpenedByPlayer) {
            EXPECT_EQ(Walkthrough::Press("PanelPopupOk", "OnButton_Center"), "");
        }
        EXPECT_EQ(answers.all.size(), isOpenedByPlayer ? 2u : 1u);
        manager->DeactivatePopup();
        Settle();
    }
}

// The back key calls the first popup's callback, which closes that popup. The second popup must stay.
TEST_F(Popups, ACallbackThatClosesItsPopupKeepsTheNextOne) {
    auto* first = manager->ActivatePopUp<PanelPopupOk>(
        "PanelPopupOk", "", [](const std::string&, PopupButtonClick, PopUpBase* popup) { popup->ClosePopup(true); });
    first->callbackOnEscape = true;
    Ref<PopUpBase> second = Question("second");
    EXPECT_TRUE(manager->AttemptClosePopup());
    EXPECT_TRUE(second);
    EXPECT_EQ(manager->ActivePopup(), second.Get());
}

TEST_F(Popups, APopupBlocksTouchesOnTheScreenBelow) {
    auto* below = SceneObject::New("Below", &UIRoot::Get().Object());
    below->Add<UIWidget>()->SetSize({800, 800});
    auto* collider = below->Add<UICollider>();
    EXPECT_EQ(UICollider::Find({0, 0}), collider);
    Question("above");
    Settle();
    EXPECT_NE(UICollider::Find({0, 0}), collider);
    EXPECT_NE(UICollider::Find({390, 390}), collider) << "the popup's background must catch this touch";
}

TEST_F(Popups, APopupWithoutALayoutIsPlainOrAnError) {
    auto* popup = manager->ActivatePopUp<PanelPopupOk>("PanelPopupNowhere", "", {});
    ASSERT_TRUE(popup);
    popup->ShowPopup("Title", "Body", "Go", true);
    Settle();
    ui.Press("PanelPopupNowhere", "OnButton_Close");
    EXPECT_FALSE(manager->PopupActive());
    ExpectError("no popup Nobody");
    EXPECT_EQ(manager->Activate("Nobody", "", {}), nullptr);
    EXPECT_TRUE(manager->Queue().empty());
}

TEST_F(Popups, OnlyTheButtonThatEnterPressesCanBeGolden) {
    struct Case {
        PopupTexts texts;
        std::string given;
    } cases[] = {
        {{.enterSaysYes = true}, "OnButton_Right"}, {{}, "OnButton_Left"}, {{.isDangerous = true}, "OnButton_Left"}};
    for (const Case& each : cases) {
        Ref<PopUpBase> popup = PopupManager::Ask("PanelPopupYesNo", "", each.texts);
        Settle();
        UICollider* main = MainButton::Find();
        ASSERT_TRUE(main);
        EXPECT_EQ(main->handler, each.given);
        for (auto* look : popup->Object().GetAllInChildren<UISprite>()) {
            if (look->SpriteName() != "ButtonGold") continue;
            EXPECT_EQ(look->Get<UICollider>(), main);
        }
        popup->ClosePopup(true);
    }
}
