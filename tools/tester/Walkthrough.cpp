#include "tester/Walkthrough.h"

#include <fmt/format.h>

#include "engine/base/Random.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/Widgets.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/QTEventManager.h"
#include "fight/match/Fight.h"
#include "fight/match/GameStateMachine.h"
#include "fight/tag/ZELTTagManager.h"
#include "hub/GameManager.h"
#include "screens/frame/UIManager.h"
#include "ui/events/TutorialEvents.h"

using engine::Key;

static bool IsCalled(const engine::UIView& view, std::string_view panel) {
    return view.Object().name == panel || Layout::ShortName(typeid(view)) == panel;
}

engine::UIView* Walkthrough::Find(std::string_view panel) {
    for (auto* view : FindAll<engine::UIView>())
        if (IsCalled(*view, panel)) return view;
    return nullptr;
}

static std::string ReachIn(engine::UIView& view, std::string_view panel, std::string_view button, glm::vec2& place) {
    std::string reason = fmt::format("{} has no {} that is shown", panel, button);
    for (auto* collider : view.Object().GetAllInChildren<UICollider>()) {
        if (collider->handler != button && collider->Object().name != button) continue;
        place = glm::vec2(collider->transform().ToWorld({collider->Area().Center(), 0}));
        auto* own = collider->Get<UIButton>();
        UICollider* found = UICollider::Find(place);
        if (own && !own->IsEnabled()) reason = fmt::format("{} of {} is disabled", button, panel);
        else if (!engine::UIView::CanHear(collider->Object())) reason = fmt::format("{} still moves", panel);
        else if (found != collider)
            reason = fmt::format("{} of {} is covered by {}", button, panel,
                                 found ? found->Object().Path() : "nothing: it is off the screen");
        else return {};
    }
    return reason;
}

// If several buttons have this name, takes the first one that can be pressed.
std::string Walkthrough::Reach(std::string_view panel, std::string_view button, glm::vec2& place) {
    std::string reason = fmt::format("{} is not shown", panel);
    for (auto* view : FindAll<engine::UIView>())
        if (IsCalled(*view, panel) && (reason = ReachIn(*view, panel, button, place)).empty()) break;
    return reason;
}

std::string Walkthrough::Press(std::string_view panel, std::string_view button) {
    glm::vec2 place(0);
    std::string reason = Reach(panel, button, place);
    if (!reason.empty()) return reason;
    UITouch::Down(0, place);
    engine::Frame();
    UITouch::Up(0, place);
    engine::Frame();
    return {};
}

void Walkthrough::Hold(Key key, int frames) {
    Input::FeedKey(key, true);
    engine::RunFrames(frames);
    Input::FeedKey(key, false);
    engine::RunFrames(2);
}

namespace {

struct Move {
    Key key;
    int frames = 4;
    Key with = Key::None;  // held down at the same time
};

Move NextMove() {
    using Step = eTutorialControlState;
    ZELTTagManager& teams = Fight::Current().teams;
    AnimationController *robot = teams.GetActivePlayerControlScript(), *other = teams.GetActiveOpponentControlScript();
    Step step = TutorialEvents::Active() ? TutorialEvents::TutorialControlState() : Step::NONE;
    if (other && other->IsAboutToDie()) return {Key::Space};  // tears off the robot's parts
    eGestureEventTypes asked = QTEventManager::Asked();
    if (asked == eGestureEventTypes::Right) return {Key::D};
    if (asked == eGestureEventTypes::Up) return {Key::W};
    if (step == Step::BLOCKBUTTON) return {Key::L, 90};
    if (step == Step::SPBUTTON1_PLAY || step == Step::PERFORMSP1) return {Key::Space};
    if (robot && robot->footing.OpponentDistance() > 1.7f) return {Key::D, 12};
    if (step == Step::LPBUTTON) return {Key::J};
    if (step == Step::HPBUTTON) return {Key::K};
    if (step == Step::COMBO_ATTACK_PLAY_1) return {Key::K, 4, Key::D};
    if (step == Step::COMBO_ATTACK_PLAY_2) return {Key::K, 4, Key::W};
    static constexpr Move moves[] = {{Key::J}, {Key::J}, {Key::K}, {Key::K}, {Key::L, 30}, {Key::Space}};
    return moves[engine::Random::Show.Range(0, int(std::size(moves)))];
}

}  // namespace

bool Walkthrough::EnterFight(float gameSeconds) {
    auto isOn = [] {
        return GameManager::State() == eGameState::GAME && GameStateMachine::State == ZELTGameState::Fight_With_AI;
    };
    // Frames between two presses; the clock can't measure them, because it starts at zero when the game restarts.
    constexpr int pause = 45;
    for (float left = gameSeconds; !isOn() && left > 0; left -= (pause + 4) * Time::FrameSeconds)
        Hold(Key::Return), engine::RunFrames(pause);
    return isOn();
}

bool Walkthrough::Fight(float gameSeconds) {
    for (float left = gameSeconds; left > 0;) {
        if (UIManager::StateGame() == UIManager::GameState::RESULTS) return true;
        Move move = NextMove();
        if (move.with != Key::None) Input::FeedKey(move.with, true);
        Hold(move.key, move.frames);
        left -= float(move.frames) * Time::FrameSeconds;
        if (move.with != Key::None) Input::FeedKey(move.with, false);
    }
    return false;
}
