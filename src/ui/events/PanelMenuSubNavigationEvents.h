#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/base/Event.h"

struct PanelMenuSubNavigationEvents {
    // Asks the screen to change the page. Returns true if it did.
    using SubNavigationCallback = std::function<bool(int /*index*/)>;

    // Shows the tabs of a screen: its pages and the open one. A negative index or an empty list hides them.
    static Event<int /*index*/, const std::vector<std::string>& /*pages*/, const SubNavigationCallback&>
        OnSubNavigationNavEvent;
    static void HideTabs() { OnSubNavigationNavEvent(-1, {}, {}); }
    static Event<int> OnAttemptSubNavigationEvent;
    // A badge shows the count: below 0 stands for a dot, and 0 hides the badge.
    static Event<int /*tab*/, int /*count*/> OnRefreshSubNavigationBadgeCount;
    static Event<int /*tab*/, int /*1: locked*/> OnEnableLockEvent;
    static Event<bool> OnShowLowNetworkWarning;
};
