#pragma once
#include "ui/events/UIManagerEvents.h"

// A start of the program that leads straight to one screen: `--screen=STORY` and the like.
class ShortcutManager {
public:
    static void SetLaunchScreen(std::string_view name);
    bool CheckForNavigation();  // true once, when the program was started for a screen
    UIManagerEvents::MenuState ActiveNavState() const { return activeNavState; }

private:
    static std::string launchValue;
    UIManagerEvents::MenuState activeNavState = UIManagerEvents::MenuState::NULL_;
};
