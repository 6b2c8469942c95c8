#include "app/ShortcutManager.h"

#include "app/GameManager.h"

std::string ShortcutManager::launchValue;

void ShortcutManager::SetLaunchScreen(std::string_view name) { launchValue = name; }

bool ShortcutManager::CheckForNavigation() {
    using enum UIManagerEvents::MenuState;
    auto screen = ParseEnum<UIManagerEvents::MenuState>(std::exchange(launchValue, {}), NULL_);
    if (screen != STORY && screen != EVENTS && screen != VERSUS && screen != ALLIANCE) return false;
    if (screen == ALLIANCE && !GameManager::Instance->AllowAlliance) return false;
    activeNavState = screen;
    return true;
}
