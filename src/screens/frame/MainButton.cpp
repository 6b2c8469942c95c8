#include "screens/frame/MainButton.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <deque>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <utility>

#include "core/PerRun.h"
#include "engine/input/Input.h"
#include "engine/scene/Time.h"
#include "engine/widgets/InputFocus.h"
#include "engine/widgets/UIButton.h"
#include "engine/widgets/UIInput.h"
#include "engine/widgets/UILabel.h"
#include "engine/widgets/UIPanel.h"
#include "engine/widgets/UIProgressBar.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UIScrollView.h"
#include "engine/widgets/UISprite.h"
#include "engine/widgets/UIToggle.h"
#include "hub/GameManager.h"
#include "screens/frame/UIManager.h"
#include "screens/menu/PanelMenuNavigation.h"
#include "screens/menu/PanelMenuSubNavigation.h"
#include "screens/store/PanelMenuStore.h"
#include "ui/PopUpBase.h"
#include "ui/events/PanelMenuNavigationEvents.h"
#include "ui/events/ScreenOrder.h"
#include "ui/events/TutorialEvents.h"
#include "ui/events/UIManagerEvents.h"

namespace {

// The frame around the button that the keys would press.
class ChoiceFrame : public UISprite {
    bool CountsAsContent() const override { return false; }
};

struct Choice {
    Ref<UICollider> touch;       // the chosen button
    Ref<UICollider> underPopup;  // the button that was chosen before the open popup appeared
    Ref<UICollider> typedIn;     // the text field that has the keyboard, or had it a frame ago
    // If an arrow key has scrolled a list: the button that was chosen then, and the direction.
    Ref<UICollider> scrolledFrom;
    glm::vec2 scrolledWay{0, 0};
    // A main button that costs something. The first key press only puts the frame around it, the next one presses it.
    Ref<SceneObject> showsFirst;
    Ref<SceneObject> frame;
    Ref<const SceneObject> preferred;
    glm::vec2 place{0, 0};
    bool byKeys = false;  // the player uses keys or a gamepad
    // The player has used the arrow keys or Tab, and no mouse or finger since.
    bool byArrows = false;
    // The player has pressed a button with Return since using the arrow keys or Tab.
    bool hasPressed = false;
    bool needsAnswer = false;  // Return was pressed in a popup without a safe answer, so the frame has to appear
    // True: a main button will replace the chosen button as soon as there is one.
    bool fallback = false;
    bool wasAsked = false;
    bool awaitsCalm = false;
    double nextLook = 0, lostAt = 0, ignoredUntil = 0;
    glm::vec2 arrow{0, 0};
    double arrowRepeatsAt = 0;
    std::deque<int> turns;  // presses of the page keys that have no effect yet: 1 for the next tab, -1 for the previous
    double turnedAt = 0;
    UIManagerEvents::MenuState page{};
};
Choice& Chosen() {
    static PerRun<Choice> choice;
    return choice;
}

bool IsChoice(UICollider& touch) {
    auto* label = touch.Get<UILabel>();
    if (label && label->Text().empty()) return false;  // the button is invisible
    auto* button = touch.Get<UIButton>();
    return button
               ? button->IsEnabled()
               : touch.Get<UIToggle>() || touch.Get<UIInput>() || touch.Get<UIProgressBar>() || !touch.handler.empty();
}
bool IsGolden(UICollider& touch) {
    auto* look = touch.Get<UISprite>();
    return look && look->SpriteName() == "ButtonGold" && touch.Get<UIButton>();
}
bool IsPrice(const UICollider& touch) {
    static constexpr std::string_view pays[] = {"OnButton_Purchase", "OnButton_Buy", "OnButton_Donate",
                                                "OnButton_GetPass",  "OnButton_Pay", "OnButton_Subscribe"};
    return std::ranges::count(pays, touch.handler) > 0;
}
// Whether a button covers the whole screen, so that a press anywhere hits it.
bool CoversScreen(UICollider& touch) {
    glm::vec2 screen = UIRoot::Screen();
    return touch.Area().Width() > 0.9f * std::min(screen.x, screen.y * 16 / 9);
}

// Whether a button is in the bars above and below a screen, which all screens share.
bool IsInBar(const UICollider& touch) {
    if (touch.Object().GetInParents<PanelMenuSubNavigation>()) return false;
    auto* panel = touch.Object().GetInParents<UIPanel>();
    while (panel && !panel->Depth()) {
        const SceneObject* above = panel->Object().Parent();
        panel = above ? above->GetInParents<UIPanel>() : nullptr;
    }
    return panel && *panel->Depth() == DepthOf(eLayer::BARS);
}

float HalfWidth(const UICollider& touch, glm::vec2 axis) {
    const UIRect area = touch.Area();
    const glm::vec3 low = touch.transform().ToWorld({area.left, area.bottom, 0});
    const glm::vec3 high = touch.transform().ToWorld({area.right, area.top, 0});
    return std::abs(glm::dot(glm::vec2(high - low), axis)) / 2;
}

UIRect FrameOf(const UICollider& touch) {
    constexpr float Beside = 12;
    glm::vec2 half = UIRoot::Screen() / 2.0f;
    glm::vec3 low = touch.transform().ToLocal({-half, 0}), high = touch.transform().ToLocal({half, 0});
    UIRect area = touch.Area();
    return UIRect{area.left - Beside, area.bottom - Beside, area.right + Beside, area.top + Beside}.Cut(
        {low.x, low.y, high.x, high.y});
}

void FitFrame() {
    Choice& choice = Chosen();
    if (!choice.frame || !choice.touch) return;
    UIRect area = FrameOf(*choice.touch);
    auto* frame = choice.frame->Get<ChoiceFrame>();
    frame->SetSize({area.Width(), area.Height()});
    frame->SetPlace(area.Center());
}

void Choose(UICollider* touch) {
    Choice& choice = Chosen();
    if (choice.frame) Destroy(choice.frame.Get());
    choice.touch = touch;
    choice.frame = nullptr;
    choice.fallback = false;
    if (!touch) choice.lostAt = Time::Unscaled();
    if (!touch) return;
    choice.place = touch->Center();
    if (CoversScreen(*touch)) return;
    choice.frame = SceneObject::New("_chosen", &touch->Object());
    choice.frame->Add<ChoiceFrame>()->SetSprite("KeyFrame");
    FitFrame();
}

// The button with the lowest score that can be pressed. A score of 1e9 or more excludes a button.
template <class Score>
UICollider* Best(Score score) {
    UICollider* best = nullptr;
    float bestScore = 1e9f;
    for (auto* touch : FindAll<UICollider>()) {
        if (!IsChoice(*touch)) continue;
        float own = score(*touch);
        if (own >= bestScore || !touch->CanTouch()) continue;
        best = touch, bestScore = own;
    }
    return best;
}

// Scrolls the button's list by one entry. Returns false if there is no list, or if it has reached its end.
bool ScrollOn(UICollider& from, glm::vec2 way) {
    auto* view = from.Object().GetInParents<UIScrollView>();
    if (!view) return false;
    if (view->movement == engine::ScrollMovement::Horizontal) way.y = 0;
    if (view->movement == engine::ScrollMovement::Vertical) way.x = 0;
    glm::vec2 old(view->transform().LocalPosition());
    view->StopMomentum();
    view->MoveRelative(-way * glm::vec2(from.Area().Width(), from.Area().Height()));
    view->RestrictWithinBounds(true);
    return glm::distance(old, glm::vec2(view->transform().LocalPosition())) > 1;
}

const UIScrollView* ListOf(const UICollider* touch) {
    return touch ? touch->Object().GetInParents<UIScrollView>() : nullptr;
}

UICollider* Current() { return Chosen().touch ? Chosen().touch.Get() : Chosen().typedIn.Get(); }

// The first button in reading order that a running lesson lets the player press, except "later". Null without a lesson.
UICollider* FirstOfLesson() {
    if (!TutorialEvents::Active()) return nullptr;
    return Best([](UICollider& touch) {
        const glm::vec2 at = touch.Center();
        return touch.handler == "OnButton_Later" || CoversScreen(touch) ? 1e9f : at.x - std::round(at.y / 60) * 4000;
    });
}

void Move(glm::vec2 way) {
    UICollider* from = Current() ? Current() : MainButton::Find();
    if (UICollider* first = from ? nullptr : FirstOfLesson()) return Choose(first);
    UICollider* best = MainButton::Next(from, from ? from->Center() : Chosen().place, way);
    if (from && ListOf(from) != ListOf(best) && ScrollOn(*from, way)) {
        Choose(nullptr);
        Chosen().scrolledFrom = from, Chosen().scrolledWay = way;
    } else if (best) Choose(best);
}

UICollider* NextInList() {
    UICollider* left = std::exchange(Chosen().scrolledFrom, nullptr).Get();
    UICollider* next = left ? MainButton::Next(left, left->Center(), Chosen().scrolledWay) : nullptr;
    return ListOf(next) == ListOf(left) ? next : nullptr;
}

// Chooses the next button in reading order or, with `back`, the previous one.
void MoveOn(bool back) {
    UICollider* from = Current();
    if (!from) from = MainButton::Find();
    if (from && !Current()) return Choose(from);
    auto order = [way = back ? -1.0f : 1.0f](glm::vec2 at) { return way * (at.x - std::round(at.y / 60) * 4000); };
    float here = order(from ? from->Center() : Chosen().place);
    UICollider* next = Best([&](UICollider& touch) {
        float ahead = order(touch.Center()) - here;
        return &touch == from || CoversScreen(touch) ? 1e9f : ahead > 0 ? ahead : 1e6f + ahead;
    });
    if (next) Choose(next);
}

void Press(UICollider& touch) {
    if (auto* button = touch.Get<UIButton>()) button->Click();
    else touch.OnClick();
}

bool PopupActive() { return PopupManager::Instance && PopupManager::Instance->PopupActive(); }

bool PressShown(std::string_view handler) {
    UICollider* shown = Best([&](UICollider& touch) { return touch.handler == handler ? 0.0f : 1e9f; });
    if (shown) Press(*shown);
    return shown;
}

// Added to a button's score: in a popup, real buttons go before badges and rewards, which a press only explains.
float OnlyExplains(const UICollider& touch) { return PopupActive() && !touch.Get<UIButton>() ? 1e5f : 0; }

// The button that Return presses in a popup, or null.
UICollider* SafeAnswer() {
    static constexpr std::string_view goesOn[] = {"OnButton_Center", "OnButton_Continue", "OnButton_Next",
                                                  "OnButton_Claim",  "OnButton_Close",    "OnButton_Go",
                                                  "OnButton_Join"};
    PopUpBase* popup = PopupManager::Instance->ActivePopup();
    if (popup && popup->enterWaitsForChoice) return nullptr;
    return Best([&](UICollider& touch) {
        bool saysYes =
            touch.handler == "OnButton_Right" || touch.handler == "OnButton_Video" || IsPrice(touch) || IsGolden(touch);
        if (popup && popup->enterSaysYes && saysYes) return 0.0f;
        if (popup && popup->enterShowsPrice && IsPrice(touch)) return 0.0f;
        if (touch.handler == "OnButton_Use" || touch.handler == "OnButton_UseItem") return 0.0f;
        if (IsGolden(touch) && std::ranges::count(goesOn, touch.handler)) return 0.0f;
        if (touch.handler == "OnButton_Preview") return 0.5f;
        if (touch.handler == "OnButton_Left" && !IsGolden(touch)) return 1.0f;
        if (touch.handler == "OnButton_Close") return 2.0f;
        if (touch.handler == "OnButton_Next") return popup && popup->enterTurns ? 1.5f : 2.5f;
        return touch.handler == "OnButton_Skip" ? 3.0f : 1e9f;
    });
}

// Whether the first press of Return only puts the frame around this button, so that the player sees what the next press
// does.
bool ShowsFirst(const UICollider& touch) {
    if (Chosen().showsFirst == &touch.Object()) return true;
    PopUpBase* popup = PopupActive() ? PopupManager::Instance->ActivePopup() : nullptr;
    if (!popup || popup->enterSaysYes) return false;
    return IsPrice(touch) ||
           (touch.handler == "OnButton_Close" && Best([](UICollider& other) { return IsPrice(other) ? 0.0f : 1e9f; }));
}

// Whether Return would press a popup's "no" or "try" button, which doesn't look like a main button.
bool IsUnmarked(UICollider& touch) {
    return PopupActive() && (touch.handler == "OnButton_Left" || touch.handler == "OnButton_Preview") &&
           !IsGolden(touch);
}

// If no button is chosen, or only a fallback, looks for one.
void KeepChoice() {
    constexpr double SecondsBetweenSearches = 0.1;
    constexpr double SecondsToWait = 0.5;  // because a screen that is just opening has no buttons yet
    Choice& choice = Chosen();
    double now = Time::Unscaled();
    if ((choice.touch && !choice.fallback) || now < choice.nextLook) return;
    choice.nextLook = now + SecondsBetweenSearches;
    if (UICollider* next = NextInList()) return Choose(next);
    UICollider* next = choice.underPopup && choice.underPopup->CanTouch() ? choice.underPopup.Get() : nullptr;
    if (next) choice.underPopup = nullptr;
    if (!next) next = MainButton::Find();
    if (next && (!choice.byArrows || choice.showsFirst) && ShowsFirst(*next)) {
        if (choice.touch) Choose(nullptr);
        return;
    }
    if (next) Choose(next), choice.fallback = CoversScreen(*next);
    // Forgets the button from before the popup, which would otherwise be chosen again on another screen.
    if (next && !PopupActive()) choice.underPopup = nullptr;
    choice.needsAnswer = choice.needsAnswer && PopupActive();
    bool choosesAlways = (choice.byArrows && (PopupActive() || !choice.hasPressed)) || choice.needsAnswer;
    if (choice.touch || !choosesAlways || now < choice.lostAt + SecondsToWait || TutorialEvents::Active()) return;
    next = Best([&](UICollider& touch) {
        if (PopupActive() && IsGolden(touch) && !IsPrice(touch)) return 0.0f;
        // Leaves out buttons that cost something, because the player may press the same key again.
        if (OnlyExplains(touch) > 0 || IsPrice(touch)) return 1e9f;
        if (!choice.byArrows && touch.handler == "OnButton_Close") return 1e9f;
        return CoversScreen(touch) ? 1e8f : glm::distance(touch.Center(), choice.place);
    });
    if (next) Choose(next);
    choice.fallback = next;
}

// When another screen opens, its main button replaces the chosen one, such as the tab that led there.
void LeaveTabs() {
    Choice& choice = Chosen();
    const bool isElsewhere = std::exchange(choice.page, UIManagerEvents::StateMenu()) != UIManagerEvents::StateMenu();
    if (isElsewhere) choice.showsFirst = nullptr;
    if (isElsewhere && choice.touch && !PopupActive()) choice.fallback = true;
}

// When the player types into a text field, the frame moves there. The arrow keys then go on from that field. Return in
// the last field of a form leads to the main button.
void FollowTyping() {
    Choice& choice = Chosen();
    UIInput* field = UIInput::Selected();
    if (!field) {
        const bool isEntered = choice.typedIn && Input::WasPressed(Key::Return);
        if (isEntered && !choice.typedIn->Get<UIInput>()->OnSubmit.HasHandlers()) choice.fallback = true;
        return;
    }
    choice.typedIn = field->Get<UICollider>();
    if (choice.byKeys && choice.touch != choice.typedIn && choice.typedIn->CanTouch()) Choose(choice.typedIn.Get());
}

bool SteersRobot() {
    return GameManager::State() == eGameState::GAME &&
           UIManagerEvents::StateGame() == UIManagerEvents::GameState::FIGHT;
}

// True in the scene of a fight until the results, including pauses, but not between two rounds.
bool IsFighting() {
    using State = UIManagerEvents::GameState;
    State state = UIManagerEvents::StateGame();
    return GameManager::State() == eGameState::GAME && state != State::RESULTS && state != State::ROUNDEND &&
           state != State::ITEMS;
}

bool Rests() { return !IsFighting() && Time::Unscaled() < Chosen().ignoredUntil; }

constexpr double Calm = 0.5;  // seconds without a press, after which Return and Space count again
bool GoesOn() {
    return Input::WasPressed(Key::Return) || Input::WasPressed(Key::Space) || Input::WasPressed(Key::PadSouth);
}

}  // namespace

// The button that an arrow key leads to. It must lie ahead and, unless it is the main button, not too far aside.
UICollider* MainButton::Next(const UICollider* from, glm::vec2 start, glm::vec2 way) {
    const UICollider* main = PopupActive() ? nullptr : Find();
    const glm::vec2 across(way.y, way.x);
    const float breadth = from ? HalfWidth(*from, across) : 0;
    const float nearest = from ? 20 : -60;
    return Best([&](UICollider& touch) {
        glm::vec2 to = touch.Center() - start;
        float along = glm::dot(to, way), aside = glm::length(to - way * along);
        if (&touch == from || along < nearest || CoversScreen(touch)) return 1e9f;
        float elsewhere = from && ListOf(from) && ListOf(&touch) != ListOf(from) ? 1e6f : 0;
        const bool leavesPage = from && IsInBar(touch) != IsInBar(*from) && (way.y == 0 || IsInBar(touch));
        if (leavesPage) elsewhere += 1e5f;
        const float beside = from ? aside - breadth - HalfWidth(touch, across) : 0;
        // Lines of text can be short, so up and down allow more to the side.
        const bool isAside = beside > along * (way.y != 0 && !leavesPage ? 2.0f : 1.0f);
        if (isAside && &touch != main) return 1e9f;
        // Left and right lead along a row, even if the main button above or below it is nearer.
        const bool isNear = (from && beside < 0) || (&touch == main && way.y != 0);
        const float sideways = isNear ? 0.5f : 2.5f;
        return std::abs(along) + sideways * aside + elsewhere + (from ? 0 : OnlyExplains(touch));
    });
}

// If the golden button is pale, something is missing: the first empty text field in reading order, or null.
static UICollider* MissingText(UICollider& golden) {
    if (golden.Get<UISprite>()->Alpha() > 0.6f) return nullptr;
    return Best([](UICollider& touch) {
        auto* field = touch.Get<UIInput>();
        const glm::vec2 at = touch.Center();
        return field && field->Text().empty() ? at.x - std::round(at.y / 60) * 4000 : 1e9f;
    });
}

UICollider* MainButton::Find() {
    bool isAsked = PopupActive();
    // In a popup, a golden button only goes before `SafeAnswer` during a lesson.
    UICollider* golden = isAsked && !TutorialEvents::Active() ? nullptr : Best([](UICollider& touch) {
        bool isNext = touch.Object().IsBelow(Chosen().preferred.Get());
        return !IsGolden(touch) ? 1e9f : isNext ? 0.0f : 1.0f;
    });
    if (isAsked && !golden) return SafeAnswer();
    UICollider* missing = golden && !isAsked ? MissingText(*golden) : nullptr;
    return missing ? missing : golden;
}
void MainButton::Prefer(const SceneObject& thing) { Chosen().preferred = &thing; }

bool MainButton::IsReachable(SceneObject& thing) {
    auto touches = thing.GetAllInChildren<UICollider>();
    return std::ranges::any_of(touches, [](UICollider* touch) { return touch->CanTouch(); });
}

// Ignores keys for a second after a fight, and longer while the player still taps for moves. Otherwise these taps would
// skip the results.
void MainButton::RestAfterFight() {
    constexpr double Rest = 1, TapsEnd = 1.2;
    double now = Time::Unscaled(), &until = Chosen().ignoredUntil;
    bool taps = Input::IsHeld(Key::Space) || Input::IsHeld(Key::PadSouth) || Input::IsHeld(Key::PadEast);
    if (IsFighting()) until = now + Rest;
    else if (now < until && taps) until = now + TapsEnd;
}

void MainButton::Rest(double seconds) {
    Chosen().ignoredUntil = std::max(Chosen().ignoredUntil, Time::Unscaled() + seconds);
}

void MainButton::ShowFirst(SceneObject& costs) { Chosen().showsFirst = &costs; }

// Ignores keys for a moment after a popup has closed, so that one press too many doesn't hit the screen behind it.
void MainButton::RestAfterPopup() {
    constexpr double Rest = 0.4;
    const bool isAsked = PopupActive();
    if (std::exchange(Chosen().wasAsked, isAsked) && !isAsked) MainButton::Rest(Rest);
}

void MainButton::RestUntilCalm() {
    Rest(Calm);
    Chosen().awaitsCalm = true;
}
void MainButton::RestWhileHammered() {
    bool& awaitsCalm = Chosen().awaitsCalm;
    awaitsCalm = awaitsCalm && Rests();
    if (awaitsCalm && GoesOn()) Rest(Calm);
}

bool MainButton::GoOnPressed() { return GoesOn() && !Rests(); }

bool MainButton::BackPressed() {
    bool isPressed = Input::WasBackPressed() || (!SteersRobot() && Input::WasPressed(Key::PadEast)) ||
                     (IsFighting() && Input::WasPressed(Key::PadStart));
    if (InputFocus::HasTakenKey()) return false;
    if (!isPressed || PopupActive() || !InputFocus::HasKeys()) return isPressed;
    UIInput* input = UIInput::Selected();
    if (input) input->Select(false);
    return input && input->Text().empty();
}

bool MainButton::Skip() { return PressShown("OnButton_Skip"); }

void MainButton::Continue() {
    if (!Rests()) PressShown("OnButton_Continue");
}

// The direction of the left stick. A stick that is already tilted keeps its direction until it clearly has another one.
static glm::vec2 StickWay(glm::vec2 before) {
    constexpr float Tilted = 0.5f, StillTilted = 0.35f, Clearly = 1.5f;
    const glm::vec2 tilt = Input::Stick(0), size = glm::abs(tilt);
    if (glm::length(tilt) < (before == glm::vec2(0) ? Tilted : StillTilted)) return {0, 0};
    const bool isAcross = size.x * (before.x != 0 ? Clearly : 1) > size.y * (before.y != 0 ? Clearly : 1);
    return isAcross ? glm::vec2(tilt.x > 0 ? 1 : -1, 0) : glm::vec2(0, tilt.y > 0 ? 1 : -1);
}

// Where the arrow keys, the directional pad or the left stick lead in this frame.
static glm::vec2 Way() {
    constexpr double SecondsBeforeRepeat = 0.4, SecondsBetweenRepeats = 0.12;
    // Also counts a press that was shorter than a frame.
    auto isDown = [](Key key) { return Input::IsHeld(key) || Input::WasPressed(key); };
    auto isHeld = [&](Key key, Key pad) { return float(isDown(key) || isDown(pad)); };
    glm::vec2 way(isHeld(Key::Right, Key::PadRight) - isHeld(Key::Left, Key::PadLeft),
                  isHeld(Key::Up, Key::PadUp) - isHeld(Key::Down, Key::PadDown));
    Choice& choice = Chosen();
    if (way == glm::vec2(0)) way = StickWay(choice.arrow);
    if (way.x != 0) way.y = 0;
    const double now = Time::Unscaled();
    const bool isNew = std::exchange(choice.arrow, way) != way;
    if (way == glm::vec2(0) || (!isNew && now < choice.arrowRepeatsAt)) return {0, 0};
    choice.arrowRepeatsAt = now + (isNew ? SecondsBeforeRepeat : SecondsBetweenRepeats);
    return way;
}

// Left and right move the chosen slider. Returns false for up and down, or if no slider is chosen.
static bool Slide(glm::vec2 way) {
    constexpr float Least = 0.1f;
    auto* bar = Chosen().touch ? Chosen().touch->Get<UIProgressBar>() : nullptr;
    if (!bar || way.x == 0) return false;
    bar->SetValue(bar->Value() + way.x * std::max(Least, bar->Step()));
    return true;
}

static bool PressTab(std::string_view row, int index) {
    const std::string name = fmt::format("{}_{}", row, index);
    UICollider* tab = Best([&](UICollider& touch) { return touch.Object().name == name ? 0.0f : 1e9f; });
    if (tab) Press(*tab);
    return tab;
}

// Opens the next or the previous tab of the page. Beyond the last one, and on pages without tabs, that is a main tab.
// Returns false if there is no such tab, or if something covers it.
static bool TurnTab(int step) {
    for (const auto* tabs : FindAll<PanelMenuSubNavigation>())
        if (tabs->Index() >= 0 && PressTab("Tab", tabs->Index() + step)) return true;
    constexpr int MostSections = 20;  // of the store; some have nothing for sale now, and no tab
    for (const auto* store : FindAll<PanelMenuStore>())
        for (int next = store->State() + step; store->IsShown() && next >= 0 && next < MostSections; next += step)
            if (PressTab("Section", next)) return true;
    return PressTab("Nav", Number(PanelMenuNavigationEvents::State()) + step);
}

template <class Bar>
static bool Moves() {
    return std::ranges::any_of(FindAll<Bar>(), [](auto* bar) { return bar->InTransition(); });
}

// Turns to the next tabs that the player has asked for. While a page opens, its tabs move and can't be pressed, so
// quick presses wait for them.
static void TurnTabs() {
    constexpr double Opening = 0.5;  // seconds in which the tabs may still be moving
    Choice& choice = Chosen();
    if (choice.turns.empty()) return;
    const double now = Time::Unscaled();
    const bool opens = UIManager::Instance && UIManager::Instance->ConnectActive();
    if (opens || Moves<PanelMenuNavigation>() || Moves<PanelMenuSubNavigation>()) return;
    const bool hasTurned = TurnTab(choice.turns.front());
    if (hasTurned || now > choice.turnedAt + Opening) choice.turns.pop_front();
    if (hasTurned) choice.turnedAt = now;
}

void MainButton::ReadKeys() {
    Choice& choice = Chosen();
    bool steers = SteersRobot();
    RestAfterFight();
    RestAfterPopup();
    RestWhileHammered();
    if (!Input::Fingers().empty()) choice.byKeys = choice.byArrows = false, choice.underPopup = nullptr;
    if (steers || !Input::Fingers().empty()) choice.turns.clear();
    if (choice.touch && (steers || !choice.byKeys || !choice.touch->CanTouch())) {
        if (PopupActive() && !choice.underPopup) choice.underPopup = choice.touch;
        Choose(nullptr);
    }
    LeaveTabs();
    FollowTyping();
    TurnTabs();
    const glm::vec2 leads = Way();
    if (steers || InputFocus::HasKeys()) {
        choice.arrowRepeatsAt = 1e18;
        return;
    }
    if (leads != glm::vec2(0)) {
        // The first press of an arrow key only chooses the main button, so that the player sees where the frame is.
        UICollider* main = choice.byKeys || Current() || PopupActive() || TutorialEvents::Active() ? nullptr : Find();
        choice.byKeys = choice.byArrows = true, choice.hasPressed = false;
        if (main) Choose(main);
        else if (!Slide(leads)) Move(leads);
    }
    if (Input::WasPressed(Key::Tab))
        choice.byKeys = choice.byArrows = true, choice.hasPressed = false, MoveOn(Input::IsHeld(Key::Shift));
    for (auto [key, step] :
         {std::pair(Key::PageUp, -1), {Key::PadShoulderLeft, -1}, {Key::PageDown, 1}, {Key::PadShoulderRight, 1}})
        if (Input::WasPressed(key)) choice.byKeys = true, choice.turns.push_back(step);
    if (GoOnPressed()) {
        choice.byKeys = true;
        if (UICollider* touch = choice.touch ? choice.touch.Get() : Find()) {
            if (!choice.touch && (ShowsFirst(*touch) || IsUnmarked(*touch))) Choose(touch), choice.showsFirst = nullptr;
            else choice.hasPressed = true, Press(*touch);
        } else if (PopupActive()) choice.needsAnswer = true;
        // Called again, because this press may have closed the popup, and other code reads the same press in this
        // frame.
        RestAfterPopup();
    }
    choice.typedIn = nullptr;
    if (choice.byKeys) KeepChoice();
    FitFrame();
}
