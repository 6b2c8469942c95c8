#pragma once
#include "ui/events/UIManagerEvents.h"

// A start of the program that leads straight to one screen: `--screen=STORY` and the like. While the game runs, a
// second start brings it there, and to the front; so does a click on what the desktop shows of it.
class ShortcutManager {
public:
    static void SetLaunchScreen(std::string_view name);
    bool CheckForNavigation();  // true once, when the program was started for a screen
    void Update();              // in the menu it goes there; out of a fight the menu does, when it comes
    UIManagerEvents::MenuState ActiveNavState() const { return activeNavState; }

private:
    static std::string launchValue;
    UIManagerEvents::MenuState activeNavState = UIManagerEvents::MenuState::NULL_;
};
