#pragma once
#include <string>

#include "engine/base/Event.h"

// The overlay that says that the game is waiting for the service. Any part of the program may show it.
struct PanelConnectingEvents {
    static Event<const std::string& /*text*/> OnDisplayConnectEvent;
    static Event<> OnHideConnectEvent;
    static void ShowWaiting();  // shows it with a general text
    static bool isActive;       // true after it was last shown, false after it was last hidden
};

// Shows the overlay as long as this object exists. As a local variable of a routine, it also ends when the routine is
// stopped.
struct WaitingSign {
    explicit WaitingSign(const std::string& text = "") {
        text.empty() ? PanelConnectingEvents::ShowWaiting() : PanelConnectingEvents::OnDisplayConnectEvent(text);
    }
    ~WaitingSign() { PanelConnectingEvents::OnHideConnectEvent(); }
    WaitingSign(const WaitingSign&) = delete;
    WaitingSign& operator=(const WaitingSign&) = delete;
};
