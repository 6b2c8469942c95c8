#pragma once
#include <string>
#include <string_view>

#include "config/news/UIFeedNavigation.h"
#include "core/OneARun.h"
#include "engine/base/Event.h"

// Opens the game on a certain screen, as with `--screen=STORY`. If the game is already running, a second start brings
// it to that screen and to the front.
class ShortcutManager : public OneARun<ShortcutManager> {
public:
    static Event<UIFeedNavigation> OnNavigate;
    static void SetLaunchScreen(std::string_view name);  // a mode, another screen, or a type of reminder
    bool CheckForNavigation();  // true only if the player has asked for a screen since the last call
    void Update();
    UIFeedNavigation Target() const { return target; }

private:
    static std::string launchValue;
    UIFeedNavigation target = UIFeedNavigation::NONE;
};
