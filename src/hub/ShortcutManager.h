#pragma once
#include <string>
#include <string_view>

#include "config/news/UIFeedNavigation.h"
#include "core/OneARun.h"
#include "engine/base/Event.h"

// A start of the program that leads straight to one screen: `--screen=STORY` and the like. While the game runs, a
// second start brings it there, and to the front; so does a click on what the desktop shows of it. The modes stand at
// the game's icon from its installation on (iron-night.desktop), since that list belongs to the package; one that the
// player hasn't reached yet leads to the menu.
class ShortcutManager : public OneARun<ShortcutManager> {
public:
    static Event<UIFeedNavigation> OnNavigate;           // the player wants to go there
    static void SetLaunchScreen(std::string_view name);  // of a mode, any other screen, or a reminder
    bool CheckForNavigation();                           // true once, when the program was started for a screen
    void Update();  // in the menu it goes there; out of a fight the menu does, when it comes
    UIFeedNavigation Target() const { return target; }

private:
    static std::string launchValue;
    UIFeedNavigation target = UIFeedNavigation::NONE;
};
