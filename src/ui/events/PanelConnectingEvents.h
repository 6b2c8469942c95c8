#pragma once
#include <string>

#include "engine/base/Event.h"

// The overlay that says that we wait for the service: any part of the program may raise it.
struct PanelConnectingEvents {
    static Event<const std::string& /*text*/> OnDisplayConnectEvent;
    static Event<> OnHideConnectEvent;
    static void ShowWaiting();  // with words that always fit
    static bool isActive;       // last shown rather than hidden
};

// The overlay for as long as a routine waits, also when that is broken off: the player has gone elsewhere.
struct WaitingSign {
    explicit WaitingSign(const std::string& text = "") {
        text.empty() ? PanelConnectingEvents::ShowWaiting() : PanelConnectingEvents::OnDisplayConnectEvent(text);
    }
    ~WaitingSign() { PanelConnectingEvents::OnHideConnectEvent(); }
    WaitingSign(const WaitingSign&) = delete;
    WaitingSign& operator=(const WaitingSign&) = delete;
};
