#pragma once
#include "ui/UIManager.h"

// A start of the program that leads straight to one screen: `--screen=STORY` and the like.
class ShortcutManager {
public:
    static void SetLaunchScreen(std::string_view name);
    bool CheckForNavigation();  // true once, when the program was started for a screen
    UIManager::MenuState ActiveNavState() const { return activeNavState; }

private:
    static std::string launchValue;
    UIManager::MenuState activeNavState = UIManager::MenuState::NULL_;
};
