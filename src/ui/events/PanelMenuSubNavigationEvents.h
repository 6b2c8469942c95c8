#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/base/Event.h"

// The tabs of a screen's pages, without their widgets.
struct PanelMenuSubNavigationEvents {
    // Asks the screen for another page; true when it has switched.
    using SubNavigationCallback = std::function<bool(int /*index*/)>;

    // A screen is shown: its pages and the one that is open. A negative index or no pages hide the row.
    static Event<int /*index*/, const std::vector<std::string>& /*pages*/, const SubNavigationCallback&>
        OnSubNavigationNavEvent;
    static void HideTabs() { OnSubNavigationNavEvent(-1, {}, {}); }
    static Event<int> OnAttemptSubNavigationEvent;                              // as if that tab had been pressed
    static Event<int /*tab*/, int /*count*/> OnRefreshSubNavigationBadgeCount;  // as NewsBadge shows it
    static Event<int /*tab*/, int /*1: locked*/> OnEnableLockEvent;
    static Event<bool> OnShowLowNetworkWarning;
};
