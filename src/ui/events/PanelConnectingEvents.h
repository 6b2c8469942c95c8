#pragma once
#include <string>

#include "engine/base/Event.h"

// The overlay that says that we wait for the service: any part of the program may raise it.
struct PanelConnectingEvents {
    static Event<const std::string& /*text*/> OnDisplayConnectEvent;
    static Event<> OnHideConnectEvent;
    static void ShowWaiting();  // with words that always fit
    static bool isActive;  // last shown rather than hidden
};
