#include "app/ShortcutManager.h"

#include "app/GameManager.h"
#include "engine/desktop/Notices.h"
#include "engine/desktop/SecondStart.h"
#include "engine/render/Window.h"
#include "fight/events/TutorialEvents.h"
#include "progression/tutorial/TutorialProgressionData.h"
#include "ui/PopupManager.h"

std::string ShortcutManager::launchValue;

namespace {

void Come(const std::string& screen, const std::string& token) {
    ShortcutManager::SetLaunchScreen(screen);
    Window::ToFront(token);
}
// The player is in the menu, and neither a question nor a lesson waits for him.
bool MayLeave() {
    bool isMenu = UIManagerEvents::State() == UIManagerEvents::UIState::MENU &&
                  UIManagerEvents::StateMenu() > UIManagerEvents::MenuState::INTRO;
    bool isAsked = PopupManager::Instance && PopupManager::Instance->PopupActive();
    return isMenu && !isAsked && TutorialEvents::Tutorial() == eTutorial::NONE;
}
[[maybe_unused]] const bool hears = (Notices::OnClick.Add(Come), true);

}  // namespace

void ShortcutManager::SetLaunchScreen(std::string_view name) { launchValue = name; }

void ShortcutManager::Update() {
    if (auto call = SecondStart::Heard()) Come(call->wish, call->token);
    Notices::Handle();
    if (launchValue.empty()) return;
    // Who knows where to go needs no touch on the first picture.
    if (UIManagerEvents::StateMenu() == UIManagerEvents::MenuState::INTRO_TOUCH) UIManagerEvents::IntroComplete = true;
    if (MayLeave() && CheckForNavigation()) UIManagerEvents::OnMenuUITransitionEvent(activeNavState);
}

bool ShortcutManager::CheckForNavigation() {
    using enum UIManagerEvents::MenuState;
    auto screen = ParseEnum<UIManagerEvents::MenuState>(std::exchange(launchValue, {}), NULL_);
    constexpr UIManagerEvents::MenuState known[] = {STORY, EVENTS, VERSUS, ALLIANCE, LOOT, STORE};
    if (!std::ranges::count(known, screen) || !TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1)) return false;
    if (screen == ALLIANCE && !GameManager::Instance->AllowAlliance) return false;
    activeNavState = screen;
    return true;
}
