#include <SDL2/SDL_events.h>
#include <SDL2/SDL_keyboard.h>

#include "Test.h"
#include "engine/input/Input.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UISteady.h"
#include "engine/widgets/Widgets.h"

namespace {

class Widgets : public testing::Test {
protected:
    void TearDown() override { engine::Reset(); }
    template <class W>
    W* Make(glm::vec2 size, SceneObject* parent = nullptr) {
        auto* widget = SceneObject::New("widget", parent ? parent : &UIRoot::Get().Object())->Add<W>();
        widget->SetSize(size);
        return widget;
    }
};

}  // namespace

TEST_F(Widgets, TextFitsIntoItsLabel) {
    auto* label = Make<UILabel>({300, 50});
    label->SetFont("text");
    label->SetText("Short");
    EXPECT_EQ(label->FittedLetterSize(), label->LetterSize());
    label->SetText("A text that is a good deal longer");
    EXPECT_LT(label->FittedLetterSize(), label->LetterSize());
    EXPECT_LE(label->PrintedSize().x, 301);
    EXPECT_FALSE(label->Overflows());
    label->SetFit(Fit::Clip);
    for (const char* text : {"Atextwithoutanyspacewhichislonger", "A text that is a good deal longer"}) {
        label->SetText(text);
        EXPECT_GT(label->PrintedSize().x, 200);
        EXPECT_LE(label->PrintedSize().x, 301);
    }
    label->SetFit(Fit::Grow);
    EXPECT_EQ(label->FittedLetterSize(), label->LetterSize());
    EXPECT_GT(label->Height(), 2 * label->LineHeight() - 1);
    label->SetFit(Fit::Free);
    EXPECT_GT(label->Width(), 400);
    EXPECT_EQ(label->LineCount(), 1);
}

TEST_F(Widgets, TheSettingForLargerTextLeavesSpaceBesideTheText) {
    auto* label = Make<UILabel>({300, 50});
    label->SetFont("text");
    for (std::string text = "N"; text.size() < 40; text += text.size() % 5 ? "N" : " ") {
        label->SetText(text);
        const float usual = label->FittedLetterSize();
        UILabel::SetLarger(true);
        const float larger = label->FittedLetterSize();
        EXPECT_GT(larger, usual - 0.5f) << text;
        EXPECT_TRUE(text.size() > 7 || larger > usual * 1.2f) << text;
        EXPECT_TRUE(larger < usual + 0.5f || label->PrintedSize().x < 300 - larger * 0.4f) << text;
        UILabel::SetLarger(false);
    }
}

static void ExpectOneSize(UILabel* one, UILabel* other) {
    auto sizes = [&] {
        engine::Frame();
        return std::pair(one->FittedLetterSize(), other->FittedLetterSize());
    };
    const float usual = sizes().first;
    UILabel::SetLarger(true);
    EXPECT_GT(sizes().first, usual * 1.2f);
    for (std::string longer = "A longer name"; longer.size() < 24; longer += "r") {
        other->SetText(longer);
        const auto [first, second] = sizes();
        EXPECT_GE(first, usual) << longer;
        EXPECT_TRUE(std::abs(first - second) < 0.1f || second < usual) << longer << ": " << first << ", " << second;
    }
    other->SetText("Ben");
    EXPECT_GT(sizes().first, usual * 1.2f);
    UILabel::SetLarger(false);
}

TEST_F(Widgets, TheSettingForLargerTextGivesAllRowsOfAListTheSameSize) {
    for (bool isWritten : {false, true}) {  // true: a layout names each row; false: a grid arranges the rows
        SceneObject* list = SceneObject::New("list", &UIRoot::Get().Object());
        if (!isWritten) list->Add<engine::UIGrid>();
        UILabel* names[] = {Make<UILabel>({300, 50}, list), Make<UILabel>({300, 50}, list)};
        for (UILabel* name : names) name->SetFont("text"), name->SetAlign(-1), name->SetText("Ana");
        ExpectOneSize(names[0], names[1]);
        Destroy(list);
    }
}

TEST_F(Widgets, TheSettingForLargerTextKeepsTextInsideItsLabel) {
    auto* label = Make<UILabel>({456, 64});
    label->SetFont("text");
    label->SetLetterSize(24);
    label->SetText("It drains batteries from a mile away. Your alliance puts out the light.");
    UILabel::SetLarger(true);
    EXPECT_EQ(label->LineCount(), 2);
    EXPECT_LE(label->PrintedSize().y, 64);
    EXPECT_GE(label->FittedLetterSize(), 23.5f) << "larger text must not get smaller than normal text";
    UILabel::SetLarger(false);
}

TEST_F(Widgets, FormattingTagsAreNotShown) {
    auto* plain = Make<UILabel>({900, 50});
    auto* marked = Make<UILabel>({900, 50});
    struct Case {
        const char *text, *shown;
    } cases[] = {{"[00FF00]+14", "+14"},
                 {"[-]a[-]b", "ab"},
                 {"[b]strong[/b] [u]line[/u]", "strong line"},
                 {"[FF000080]half[-] way", "half way"},
                 {"[no mark]", "[no mark]"},
                 {"a [ b", "a [ b"}};
    for (auto& [text, shown] : cases) {
        marked->SetText(text);
        plain->SetText(UILabel::Plain(shown));
        EXPECT_EQ(marked->LetterCount(), plain->LetterCount()) << text;
    }
    // A player's name must not change the colour of the text after it.
    marked->SetText(UILabel::Plain("[FF0000]Mallory"));
    EXPECT_EQ(marked->LetterCount(), 15);
}

TEST_F(Widgets, ALinkIsFoundAtThePositionOfItsText) {
    auto* label = Make<UILabel>({900, 100});
    label->SetText("plain\n[url=https://example.org/rules]here[/url]");
    EXPECT_EQ(label->LinkAt({0, -20}), "https://example.org/rules");
    EXPECT_EQ(label->LinkAt({0, 20}), "") << "this is the line above the link";
    EXPECT_EQ(label->LinkAt({400, -20}), "") << "this is beside the link";
}

TEST_F(Widgets, ATouchGoesToTheWidgetWithTheHighestDepth) {
    auto* low = Make<UIPanel>({400, 400});
    auto* high = Make<UIPanel>({400, 400});
    low->SetDepth(20), high->SetDepth(5);  // in spite of its name, `high` is behind `low`
    auto* first = Make<UIWidget>({100, 100}, &low->Object())->Object().Add<UICollider>();
    auto* second = Make<UIWidget>({300, 300}, &high->Object())->Object().Add<UICollider>();
    EXPECT_EQ(UICollider::Find({0, 0}), first);
    EXPECT_EQ(UICollider::Find({120, 0}), second);
    low->SetAlpha(0);
    EXPECT_EQ(UICollider::Find({0, 0}), first) << "transparent widgets must still be touchable";
    first->SetEnabled(false);
    EXPECT_EQ(UICollider::Find({0, 0}), second);
    high->SetClipping(true);
    high->SetSize({200, 200});
    EXPECT_EQ(UICollider::Find({120, 0}), nullptr) << "widgets that are cut off must not be touchable";
}

TEST_F(Widgets, ADragIsNotAClick) {
    auto* button = Make<UIWidget>({200, 100})->Object().Add<UIButton>();
    int clicks = 0;
    button->OnClick.Add(button, [&] { ++clicks; });
    UITouch::Down(0, {0, 0});
    UITouch::Up(0, {10, 0});
    EXPECT_EQ(clicks, 1);
    UITouch::Down(0, {0, 0});
    UITouch::Move(0, {60, 0});
    UITouch::Up(0, {0, 0});
    EXPECT_EQ(clicks, 1);
    button->SetEnabled(false);
    UITouch::Down(0, {0, 0});
    UITouch::Up(0, {0, 0});
    EXPECT_EQ(clicks, 1);
}

TEST_F(Widgets, ButtonsKeepTheirSizeUnderQuickPresses) {
    auto* button = Make<UIWidget>({200, 100})->Object().Add<UIButton>();
    int clicks = 0;
    button->OnClick.Add(button, [&] { ++clicks; });
    for (int i = 0; i < 10; ++i) {
        UITouch::Down(0, {0, 0});
        engine::RunFrames(2);
        UITouch::Up(0, {0, 0});
        engine::RunFrames(2);
    }
    engine::RunFrames(30);
    EXPECT_EQ(clicks, 10);
    EXPECT_FLOAT_EQ(button->transform().LocalScale().x, 1);
}

TEST_F(Widgets, ButtonsKeepTheirSizeWhenPressedInAPulseOrHiddenWhilePressed) {
    auto* button = Make<UIWidget>({200, 100})->Object().Add<UIButton>();
    TweenScale::Begin(&button->Object(), 0.3f, 1.2f)->With(Ease::InOut, 0, TweenStyle::PingPong);
    engine::RunFrames(9);
    button->ShowPress(true);
    button->ShowPress(false);
    engine::RunFrames(30);
    EXPECT_FLOAT_EQ(button->transform().LocalScale().x, 1);
    button->ShowPress(true);
    button->Object().SetActive(false);
    button->ShowPress(false);
    button->Object().SetActive(true);
    EXPECT_FLOAT_EQ(button->transform().LocalScale().x, 1);
}

TEST_F(Widgets, AButtonIsReleasedWhenItsListIsDragged) {
    auto* list = Make<UIPanel>({600, 400});
    list->SetClipping(true);
    list->Object().Add<UIScrollView>();
    auto* button = Make<UIWidget>({600, 100}, &list->Object())->Object().Add<UIButton>();
    UITouch::Down(0, {0, 0});
    engine::Frame();
    EXPECT_LT(button->transform().LocalScale().x, 1);
    UITouch::Move(0, {0, 60});
    engine::RunFrames(30);
    EXPECT_FLOAT_EQ(button->transform().LocalScale().x, 1) << "the button must be released during the drag";
    UITouch::Up(0, {0, 60});
}

TEST_F(Widgets, AButtonDisabledWhileHiddenIsGray) {
    auto* look = Make<UISprite>({200, 100});
    auto* button = look->Object().Add<UIButton>();
    look->Object().SetActive(false);
    button->SetEnabled(false);
    look->Object().SetActive(true);
    EXPECT_LT(look->GetColor().r, 0.5f);
    button->SetEnabled(true);
    EXPECT_EQ(look->GetColor().r, 1);
}

TEST_F(Widgets, APressedButtonIsNotClickedWhenTheWindowLosesTheFocus) {
    auto* button = Make<UIWidget>({200, 100})->Object().Add<UIButton>();
    int clicks = 0;
    button->OnClick.Add(button, [&] { ++clicks; });
    Input::FeedFinger(0, FingerPhase::Began, {0, 0});
    engine::Frame();
    Input::ReleaseAll();
    Loop::Focus(false);
    engine::Frame();
    EXPECT_EQ(clicks, 0);
}

TEST_F(Widgets, ASelectedTextFieldGetsTypedAndPastedText) {
    SDL_VideoInit("offscreen");  // this video driver keeps copied text
    SDL_StopTextInput();         // as Window::Open does
    auto* input = Make<UISprite>({200, 100})->Object().Add<UIInput>();
    UITouch::Down(0, {0, 0});
    UITouch::Up(0, {0, 0});
    EXPECT_EQ(SDL_EventState(SDL_TEXTINPUT, SDL_QUERY), SDL_ENABLE);
    Input::FeedText("Rob");
    engine::Frame();
    EXPECT_EQ(input->Text(), "Rob");

    auto type = [](Key letter) {
        for (Key key : {Key::Control, letter}) Input::FeedKey(key, true);
        for (Key key : {letter, Key::Control}) Input::FeedKey(key, false);
        engine::Frame();
    };
    type(Key::C);
    EXPECT_EQ(engine::Window::CopiedText(), "Rob");
    engine::Window::CopyText(" the\nBot");
    type(Key::V);
    EXPECT_EQ(input->Text(), "Rob theBot") << "line breaks must be removed";
    Destroy(&input->Object());
    EXPECT_EQ(SDL_EventState(SDL_TEXTINPUT, SDL_QUERY), SDL_DISABLE);
}

TEST_F(Widgets, TheReturnKeyAndAGamepadSubmitATextField) {
    auto* input = Make<UISprite>({200, 100})->Object().Add<UIInput>();
    int submits = 0;
    input->OnSubmit.Add(input, [&](auto&) { ++submits; });
    for (Key key : {Key::Return, Key::PadSouth}) {
        input->Select(true);
        for (bool down : {true, false}) Input::FeedKey(key, down);
        engine::Frame();
        EXPECT_FALSE(input->IsSelected());
    }
    EXPECT_EQ(submits, 2);
}

TEST_F(Widgets, ATextFieldShowsTheEndOfALongText) {
    auto* label = Make<UILabel>({200, 40});
    label->SetLetterSize(30);
    auto* input = label->Object().Add<UIInput>();
    input->SetLabel(label);
    input->Select(true);
    input->Type("A long text, and its last words");
    EXPECT_TRUE(label->Text().ends_with("last words|"));
    EXPECT_GE(label->FittedLetterSize(), 20);
    EXPECT_FALSE(label->Overflows());
    input->Select(false);
    EXPECT_EQ(label->Text(), input->Text());
}

TEST_F(Widgets, ATweenWithANewTargetStartsFromItsCurrentValue) {
    auto* widget = Make<UIWidget>({10, 10});
    SceneObject* object = &widget->Object();
    std::string ended;
    TweenPosition::Begin(object, 1, {100, 0, 0})->Then(widget, [&] { ended += "first "; });
    engine::RunFrames(30);
    float middle = widget->Place().x;
    EXPECT_GT(middle, 20);
    TweenPosition::Begin(object, 0.5f, {0, 0, 0})->Then(widget, [&] { ended += "second "; });
    engine::Frame();
    EXPECT_NEAR(widget->Place().x, middle, 5);
    engine::RunFrames(60);
    EXPECT_EQ(ended, "second ");
    EXPECT_EQ(object->GetAll<TweenPosition>().size(), 1u);
    TweenPosition::Begin(object, 0, {7, 0, 0})->Then(widget, [&] { ended += "at once"; });
    EXPECT_EQ(widget->Place().x, 7);
    EXPECT_EQ(ended, "second at once");
}

TEST_F(Widgets, ACentredGridCentresItsLastRow) {
    struct Case {
        Pivot pivot;
        int tiles;
        std::vector<float> row;  // horizontal positions of the tiles in the last row
    } cases[] = {{Pivot::Center, 5, {-50, 50}},
                 {Pivot::Center, 4, {0}},
                 {Pivot::Center, 6, {-100, 0, 100}},
                 {Pivot::Center, 2, {-50, 50}},
                 {Pivot::TopLeft, 5, {0, 100}}};
    for (const Case& c : cases) {
        auto* grid = SceneObject::New("grid")->Add<UIGrid>();
        grid->pivot = c.pivot, grid->maxPerLine = 3;
        for (int i = 0; i < c.tiles; ++i) SceneObject::New("tile", &grid->Object());
        grid->Reposition();
        std::vector<float> row;
        for (std::size_t i = std::size_t(c.tiles) - c.row.size(); i < std::size_t(c.tiles); ++i)
            row.push_back(grid->Object().Child(i)->transform.LocalPosition().x);
        EXPECT_EQ(row, c.row) << c.tiles;
    }
}

TEST_F(Widgets, AListRowThatHasJustMovedIgnoresPresses) {
    auto* panel = Make<UIPanel>({600, 400});
    panel->SetClipping(true);
    auto* view = panel->Object().Add<UIScrollView>();
    auto* grid = SceneObject::New("grid", &panel->Object())->Add<UIGrid>();
    grid->maxPerLine = 1, grid->hideInactive = true;
    std::vector<SceneObject*> rows;
    for (const char* name : {"Ada", "Ben", "Cleo", "Dora", "Eve", "Finn", "Gus"}) {
        rows.push_back(&Make<UIWidget>({600, 100}, &grid->Object())->Object());
        UISteady::Shows(*rows.back(), name);
    }
    auto hears = [&](std::size_t row) { return engine::UIView::CanHear(*rows[row]); };
    auto goes = [&](std::size_t row) {
        rows[row]->SetActive(false);
        grid->Reposition();
        view->UpdatePosition();
        engine::Frame();
    };
    grid->Reposition();
    view->ResetPosition();
    engine::RunFrames(10);
    goes(0);
    EXPECT_FALSE(hears(3));
    engine::RunFrames(90);
    EXPECT_TRUE(hears(3));

    UITouch::Down(0, {0, -100});
    UITouch::Move(0, {0, 150});
    engine::Frame();
    UITouch::Up(0, {0, 150});
    engine::RunFrames(2);
    EXPECT_TRUE(hears(3)) << "the player has scrolled the rows";
    engine::RunFrames(120);
    goes(1);
    EXPECT_TRUE(hears(3)) << "this row stays in place when an upper one vanishes";
    goes(6);
    EXPECT_FALSE(hears(3)) << "this row moves when the last one vanishes";
    engine::RunFrames(90);
    UISteady::Shows(*rows[3], "Dora");
    EXPECT_TRUE(hears(3));
    UISteady::Shows(*rows[3], "Hal");
    EXPECT_FALSE(hears(3)) << "the row shows another player now";
}

TEST_F(Widgets, PinnedWidgetsGetAsWideAsTheWindow) {
    SceneObject* cover = Layout::Create("03_UI_Assets/Prefabs/Style/PlainScreen", nullptr);
    auto* ground = cover->FindChild("_ground")->Get<UIWidget>();
    EXPECT_EQ(ground->Width(), 1920);
    UIRoot::SetScreen(1440, 1080);
    EXPECT_EQ(ground->Width(), 1440);
    UIRoot::SetScreen(1920, 1080);
}
