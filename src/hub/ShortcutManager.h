#pragma once
#include <string>
#include <string_view>

#include "config/news/UIFeedNavigation.h"
#include "core/OneARun.h"
#include "engine/base/Event.h"

// Opens the game on a certain screen: `--screen=STORY` and the like. If the game is already running, a second start
// brings it to that screen and to the front. A click on a desktop notification does the same. The menu of the game's
// icon offers the modes (iron-night.desktop). If the player hasn't reached a mode yet, the game opens the menu.
class ShortcutManager : public OneARun<ShortcutManager> {
public:
    static Event<UIFeedNavigation> OnNavigate;           // the player wants to go there
    static void SetLaunchScreen(std::string_view name);  // a mode, another screen, or a type of reminder
    bool CheckForNavigation();  // true once after the player has asked for a screen that is open to him
    void Update();  // opens the screen when the player is in the menu; after a fight, the menu does it itself
    UIFeedNavigation Target() const { return target; }

private:
    static std::string launchValue;
    UIFeedNavigation target = UIFeedNavigation::NONE;
};
