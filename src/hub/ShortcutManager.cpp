#include "hub/ShortcutManager.h"

#include "config/GameSwitches.h"
#include "engine/base/Log.h"
#include "engine/desktop/Notices.h"
#include "engine/desktop/SecondStart.h"
#include "engine/render/Window.h"
#include "hub/LocalPushNotificationManager.h"
#include "player/TutorialProgressionData.h"
#include "ui/PopupManager.h"
#include "ui/events/ScreenOrder.h"
#include "ui/events/TutorialEvents.h"
#include "ui/events/UIManagerEvents.h"

Event<UIFeedNavigation> ShortcutManager::OnNavigate;
std::string ShortcutManager::launchValue;

namespace {

void Come(const std::string& screen, const std::string& token) {
    ShortcutManager::SetLaunchScreen(screen);
    Window::ToFront(token);
}
bool MayLeave() {
    bool isMenu = UIManagerEvents::State() == UIManagerEvents::UIState::MENU &&
                  UIManagerEvents::StateMenu() > UIManagerEvents::MenuState::INTRO &&
                  UIManagerEvents::StateMenu() != UIManagerEvents::MenuState::RESULTS;
    bool isAsked = PopupManager::Instance && PopupManager::Instance->PopupActive();
    return isMenu && !isAsked && MayShow(eLayer::LESSON) && TutorialEvents::Tutorial() == eTutorial::NONE;
}
[[maybe_unused]] const bool hears = (Notices::OnClick.Add(Come), true);

}  // namespace

void ShortcutManager::SetLaunchScreen(std::string_view name) { launchValue = name; }

void ShortcutManager::Update() {
    if (auto call = SecondStart::Heard()) Come(call->screen, call->token);
    Notices::Handle();
    if (Window::HasFocus()) Notices::Clear();
    if (launchValue.empty()) return;
    // If a certain screen is wanted, the title screen doesn't wait for a touch.
    if (UIManagerEvents::StateMenu() == UIManagerEvents::MenuState::INTRO_TOUCH) UIManagerEvents::IntroComplete = true;
    if (MayLeave() && CheckForNavigation()) OnNavigate(target);
}

bool ShortcutManager::CheckForNavigation() {
    std::string wish = std::exchange(launchValue, {});
    target = wish == "VERSUS"     ? UIFeedNavigation::PVP_MODE
             : wish == "ALLIANCE" ? UIFeedNavigation::ALLIANCE_MODE
                                  : ParseEnum(wish, LocalPushNotificationManager::Open(wish));
    Log::Info("Shortcut", "{} leads to {}", wish, NameOf(target));
    if (target == UIFeedNavigation::NONE || !TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1)) return false;
    return target != UIFeedNavigation::ALLIANCE_MODE || GameSwitches::Now().AllowAlliance;
}
