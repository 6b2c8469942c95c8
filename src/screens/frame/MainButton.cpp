#include "screens/frame/MainButton.h"

#include <algorithm>
#include <cmath>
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
#include "screens/menu/PanelMenuSubNavigation.h"
#include "ui/PopUpBase.h"
#include "ui/ScreenOrder.h"
#include "ui/events/TutorialEvents.h"

namespace {

// It lies around a button, and takes no room of its own.
class ChoiceFrame : public UISprite {
    bool CountsAsContent() const override { return false; }
};

struct Choice {
    Ref<UICollider> touch, before;  // before: what was chosen below the popup that is shown
    Ref<UICollider> typedIn;        // a text field that has the keys, or had them a frame ago
    Ref<UICollider> left;           // whence a list was scrolled on, that way
    glm::vec2 way{0, 0};
    Ref<SceneObject> showsFirst;  // a main button that costs: the next key only chooses it
    Ref<SceneObject> frame;
    Ref<const SceneObject> preferred;
    glm::vec2 place{0, 0};     // where the last one was
    bool byKeys = false;       // the player uses keys or a pad: the frame is shown
    bool byArrows = false;     // and goes elsewhere than to main buttons: something is always chosen
    bool hasPressed = false;   // since then; what he pressed may be gone, and beside it lies something that costs
    bool needsAnswer = false;  // so it is in a popup without a safe answer, while it is there
    bool fallback = false;     // what is chosen is only the nearest thing: a main button that comes is better
    bool wasAsked = false;     // a popup was there a frame ago
    bool awaitsCalm = false;   // keys rest until they pause
    double nextLook = 0, lostAt = 0, restsUntil = 0;
    glm::vec2 leads{0, 0};  // where the arrows, the cross or the stick point
    double leadsAgain = 0;
    UIManager::MenuState page{};  // a frame ago
};
Choice& Chosen() {
    static PerRun<Choice> choice;
    return choice;
}

bool IsChoice(UICollider& touch) {
    auto* label = touch.Get<UILabel>();
    if (label && label->Text().empty()) return false;  // there is nothing to see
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
// On a wide one at least what is drawn.
bool CoversScreen(UICollider& touch) {
    glm::vec2 screen = UIRoot::Screen();
    return touch.Area().Width() > 0.9f * std::min(screen.x, screen.y * 16 / 9);
}

// In the bars above and below a page, which belong to all pages. The text tabs are the page's own.
bool IsInBar(const UICollider& touch) {
    if (touch.Object().GetInParents<PanelMenuSubNavigation>()) return false;
    auto* panel = touch.Object().GetInParents<UIPanel>();
    while (panel && !panel->Depth()) {
        const SceneObject* above = panel->Object().Parent();
        panel = above ? above->GetInParents<UIPanel>() : nullptr;
    }
    return panel && *panel->Depth() == DepthOf(eLayer::BARS);
}

// On the screen, along an axis.
float HalfWidth(const UICollider& touch, glm::vec2 axis) {
    const UIRect area = touch.Area();
    const glm::vec3 low = touch.transform().ToWorld({area.left, area.bottom, 0});
    const glm::vec3 high = touch.transform().ToWorld({area.right, area.top, 0});
    return std::abs(glm::dot(glm::vec2(high - low), axis)) / 2;
}

// Around it, within the screen.
UIRect FrameOf(const UICollider& touch) {
    constexpr float Beside = 12;
    glm::vec2 half = UIRoot::Screen() / 2.0f;
    glm::vec3 low = touch.transform().ToLocal({-half, 0}), high = touch.transform().ToLocal({half, 0});
    UIRect area = touch.Area();
    return UIRect{area.left - Beside, area.bottom - Beside, area.right + Beside, area.top + Beside}.Cut(
        {low.x, low.y, high.x, high.y});
}

void FitFrame() {  // a tab grows once it is open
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

// The pressable one for which the score is lowest; a score of 1e9 and more leaves it out.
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

// A list that can still move that way does so.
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

// What a lesson asks for, as one reads; only from there do the arrows lead to its end.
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
        Chosen().left = from, Chosen().way = way;
    } else if (best) Choose(best);
}

// What has come with a list that was scrolled on.
UICollider* NextInList() {
    UICollider* left = std::exchange(Chosen().left, nullptr).Get();
    UICollider* next = left ? MainButton::Next(left, left->Center(), Chosen().way) : nullptr;
    return ListOf(next) == ListOf(left) ? next : nullptr;
}

// To the next one as one reads, line by line; after the last comes the first.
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

// In a popup what answers is chosen first, and then by the arrows the badges and prizes that tell what they are.
float OnlyExplains(const UICollider& touch) { return PopupActive() && !touch.Get<UIButton>() ? 1e5f : 0; }

// In a popup: what goes on or uses what the player has, else what closes it or says no.
UICollider* SafeAnswer() {
    static constexpr std::string_view goesOn[] = {"OnButton_Center", "OnButton_Continue", "OnButton_Next",
                                                  "OnButton_Claim",  "OnButton_Close",    "OnButton_Go",
                                                  "OnButton_Join"};
    PopUpBase* popup = PopupManager::Instance->ActivePopup();
    if (popup && popup->enterChooses) return nullptr;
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
        if (touch.handler == "OnButton_Next")  // to the page on which it can be closed
            return popup && popup->enterTurns ? 1.5f : 2.5f;
        return touch.handler == "OnButton_Skip" ? 3.0f : 1e9f;
    });
}

// Beside a price the first press only shows in a frame what the next one does: it leaves the page unpaid, or pays what
// a lesson points at.
bool ShowsFirst(const UICollider& touch) {
    if (Chosen().showsFirst == &touch.Object()) return true;
    PopUpBase* popup = PopupActive() ? PopupManager::Instance->ActivePopup() : nullptr;
    if (!popup || popup->enterSaysYes) return false;
    return IsPrice(touch) ||
           (touch.handler == "OnButton_Close" && Best([](UICollider& other) { return IsPrice(other) ? 0.0f : 1e9f; }));
}

// Nothing on a "no" or a "try" says that the keys take it: whoever comes from the mouse sees the frame around it first.
bool IsUnmarked(UICollider& touch) {
    return PopupActive() && (touch.handler == "OnButton_Left" || touch.handler == "OnButton_Preview") &&
           !IsGolden(touch);
}

// First what was chosen before a popup came, then what the screen is there for. Who uses the arrows never loses the
// frame: when a screen has no main button, it goes to what is nearest to the last place. In a popup whose buttons are
// still to come it waits for them.
void KeepChoice() {
    constexpr double Look = 0.1, Patience = 0.5;  // a screen that comes in has nothing to press yet
    Choice& choice = Chosen();
    double now = Time::Unscaled();
    if ((choice.touch && !choice.fallback) || now < choice.nextLook) return;
    choice.nextLook = now + Look;
    if (UICollider* next = NextInList()) return Choose(next);
    UICollider* next = choice.before && choice.before->CanTouch() ? choice.before.Get() : nullptr;
    if (next) choice.before = nullptr;
    if (!next) next = MainButton::Find();
    if (next && (!choice.byArrows || choice.showsFirst) && ShowsFirst(*next)) {
        if (choice.touch) Choose(nullptr);  // it only skipped
        return;
    }
    if (next) Choose(next), choice.fallback = CoversScreen(*next);  // that only skips until the button is there
    if (next && !PopupActive()) choice.before = nullptr;            // it would come back on another page
    choice.needsAnswer = choice.needsAnswer && PopupActive();
    bool choosesAlways = (choice.byArrows && (PopupActive() || !choice.hasPressed)) || choice.needsAnswer;
    if (choice.touch || !choosesAlways || now < choice.lostAt + Patience || TutorialEvents::Active()) return;
    next = Best([&](UICollider& touch) {
        if (PopupActive() && IsGolden(touch) && !IsPrice(touch)) return 0.0f;
        if (OnlyExplains(touch) > 0 || IsPrice(touch)) return 1e9f;  // nobody pays by going on with the same key
        if (!choice.byArrows && touch.handler == "OnButton_Close") return 1e9f;  // nor leaves what has no answer yet
        return CoversScreen(touch) ? 1e8f : glm::distance(touch.Center(), choice.place);
    });
    if (next) Choose(next);
    choice.fallback = next;
}

// Who has come to a page by its tab goes on with what that page is there for, as soon as it has come.
void LeaveTabs() {
    Choice& choice = Chosen();
    const bool isElsewhere = std::exchange(choice.page, UIManager::StateMenu()) != UIManager::StateMenu();
    if (isElsewhere && choice.touch && !PopupActive()) choice.fallback = true;
}

// Whoever types is at that field: the frame comes along, and an arrow leads on from there.
void FollowTyping() {
    Choice& choice = Chosen();
    UIInput* field = UIInput::Selected();
    if (!field) return;
    choice.typedIn = field->Get<UICollider>();
    if (choice.byKeys && choice.touch != choice.typedIn && choice.typedIn->CanTouch()) Choose(choice.typedIn.Get());
}

bool SteersRobot() {
    return GameManager::State() == eGameState::GAME && UIManager::StateGame() == UIManager::GameState::FIGHT;
}

// From the first gong to the results, with its pauses.
bool IsFighting() {
    using State = UIManager::GameState;
    State state = UIManager::StateGame();
    return GameManager::State() == eGameState::GAME && state != State::RESULTS && state != State::ROUNDEND &&
           state != State::ITEMS;
}

bool Rests() { return !IsFighting() && Time::Unscaled() < Chosen().restsUntil; }

constexpr double Calm = 0.5;  // seconds without a key: he looks
bool GoesOn() {
    return Input::WasPressed(Key::Return) || Input::WasPressed(Key::Space) || Input::WasPressed(Key::PadSouth);
}

}  // namespace

// What lies farther aside than ahead lies another way, but for the main button. In a list that is its next entry,
// whatever else is near.
UICollider* MainButton::Next(const UICollider* from, glm::vec2 start, glm::vec2 way) {
    const UICollider* main = PopupActive() ? nullptr : Find();
    const glm::vec2 across(way.y, way.x);
    const float breadth = from ? HalfWidth(*from, across) : 0;
    const float nearest = from ? 20 : -60;  // with nothing chosen yet, what lies in the middle itself is a good start
    return Best([&](UICollider& touch) {
        glm::vec2 to = touch.Center() - start;
        float along = glm::dot(to, way), aside = glm::length(to - way * along);
        if (&touch == from || along < nearest || CoversScreen(touch)) return 1e9f;
        float elsewhere = from && ListOf(from) && ListOf(&touch) != ListOf(from) ? 1e6f : 0;
        const bool leavesPage = from && IsInBar(touch) != IsInBar(*from) && (way.y == 0 || IsInBar(touch));
        if (leavesPage) elsewhere += 1e5f;
        const float beside = from ? aside - breadth - HalfWidth(touch, across) : 0;
        const bool isAside = beside > along * (way.y != 0 && !leavesPage ? 2.0f : 1.0f);  // a line may be short
        if (&touch == main) return along + 0.5f * aside + elsewhere;
        if (isAside) return 1e9f;
        return std::abs(along) + 2.5f * aside + elsewhere + (from ? 0 : OnlyExplains(touch));
    });
}

UICollider* MainButton::Find() {
    bool isAsked = PopupActive();
    UICollider* golden = isAsked && !TutorialEvents::Active()  // a lesson presses what it points at
                             ? nullptr
                             : Best([](UICollider& touch) {
                                   bool isNext = touch.Object().IsBelow(Chosen().preferred.Get());
                                   return !IsGolden(touch) ? 1e9f : isNext ? 0.0f : 1.0f;
                               });
    return isAsked && !golden ? SafeAnswer() : golden;
}
void MainButton::Prefer(const SceneObject& thing) { Chosen().preferred = &thing; }

bool MainButton::IsReachable(SceneObject& thing) {
    auto touches = thing.GetAllInChildren<UICollider>();
    return std::ranges::any_of(touches, [](UICollider* touch) { return touch->CanTouch(); });
}

// A player who taps for a move goes on tapping after the end of the fight, and would see nothing of what follows.
void MainButton::RestAfterFight() {
    constexpr double Rest = 1, TapsEnd = 1.2;
    double now = Time::Unscaled(), &until = Chosen().restsUntil;
    bool taps = Input::IsHeld(Key::Space) || Input::IsHeld(Key::PadSouth) || Input::IsHeld(Key::PadEast);
    if (IsFighting()) until = now + Rest;
    else if (now < until && taps) until = now + TapsEnd;
}

void MainButton::Rest(double seconds) {
    Chosen().restsUntil = std::max(Chosen().restsUntil, Time::Unscaled() + seconds);
}

void MainButton::ShowFirst(SceneObject& costs) { Chosen().showsFirst = &costs; }

// One press too many on what has just closed would press the page behind it.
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
    return input && input->Text().empty();  // then there was nothing that he could have meant to leave
}

bool MainButton::Skip() { return PressShown("OnButton_Skip"); }

void MainButton::Continue() {
    if (!Rests()) PressShown("OnButton_Continue");
}

// Where the arrows, the cross or the left stick lead in this frame. Held, they lead on.
static glm::vec2 Way() {
    constexpr double Before = 0.4, Between = 0.12;
    constexpr float Tilted = 0.5f;
    // A tap may be shorter than one picture.
    auto isDown = [](Key key) { return Input::IsHeld(key) || Input::WasPressed(key); };
    auto isHeld = [&](Key key, Key pad) { return float(isDown(key) || isDown(pad)); };
    glm::vec2 way(isHeld(Key::Right, Key::PadRight) - isHeld(Key::Left, Key::PadLeft),
                  isHeld(Key::Up, Key::PadUp) - isHeld(Key::Down, Key::PadDown));
    const glm::vec2 stick = Input::Stick(0);
    const bool isAcross = std::abs(stick.x) > std::abs(stick.y);
    if (way == glm::vec2(0) && glm::length(stick) > Tilted)
        way = isAcross ? glm::vec2(stick.x > 0 ? 1 : -1, 0) : glm::vec2(0, stick.y > 0 ? 1 : -1);
    if (way.x != 0) way.y = 0;
    Choice& choice = Chosen();
    const double now = Time::Unscaled();
    const bool isNew = std::exchange(choice.leads, way) != way;
    if (way == glm::vec2(0) || (!isNew && now < choice.leadsAgain)) return {0, 0};
    choice.leadsAgain = now + (isNew ? Before : Between);
    return way;
}

static bool Slide(glm::vec2 way) {
    constexpr float Step = 0.1f;
    auto* bar = Chosen().touch ? Chosen().touch->Get<UIProgressBar>() : nullptr;
    if (bar && way.x != 0) bar->SetValue(bar->Value() + Step * way.x);
    return bar && way.x != 0;
}

void MainButton::ReadKeys() {
    Choice& choice = Chosen();
    bool steers = SteersRobot();
    RestAfterFight();
    RestAfterPopup();
    RestWhileHammered();
    if (!Input::Fingers().empty()) choice.byKeys = choice.byArrows = false, choice.before = nullptr;
    if (choice.touch && (steers || !choice.byKeys || !choice.touch->CanTouch())) {
        if (PopupActive() && !choice.before) choice.before = choice.touch;
        Choose(nullptr);
    }
    LeaveTabs();
    FollowTyping();
    const glm::vec2 leads = Way();
    if (steers || InputFocus::HasKeys()) {  // that one is told what was typed
        choice.leadsAgain = 1e18;           // what is still held then leads nowhere
        return;
    }
    if (leads != glm::vec2(0)) {
        choice.byKeys = choice.byArrows = true, choice.hasPressed = false;
        if (!Slide(leads)) Move(leads);
    }
    if (Input::WasPressed(Key::Tab))
        choice.byKeys = choice.byArrows = true, choice.hasPressed = false, MoveOn(Input::IsHeld(Key::Shift));
    if (GoOnPressed()) {
        choice.byKeys = true;
        if (UICollider* touch = choice.touch ? choice.touch.Get() : Find()) {
            if (!choice.touch && (ShowsFirst(*touch) || IsUnmarked(*touch))) Choose(touch), choice.showsFirst = nullptr;
            else choice.hasPressed = true, Press(*touch);
        } else if (PopupActive()) choice.needsAnswer = true;  // a choice without a safe answer: the frame comes first
        RestAfterPopup();  // it may have closed with this press, which others still read in this frame
    }
    choice.typedIn = nullptr;
    if (choice.byKeys) KeepChoice();
    FitFrame();
}
