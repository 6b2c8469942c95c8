#pragma once
#include <string>

#include "engine/base/Event.h"

// The overlay that says that the game is waiting for the service.
struct PanelConnectingEvents {
    static Event<const std::string& /*text*/> OnDisplayConnectEvent;
    static Event<> OnHideConnectEvent;
    static void ShowWaiting();
    static bool isActive;
};

// Shows the overlay as long as this object exists.
struct WaitingSign {
    explicit WaitingSign(const std::string& text = "") {
        text.empty() ? PanelConnectingEvents::ShowWaiting() : PanelConnectingEvents::OnDisplayConnectEvent(text);
    }
    ~WaitingSign() { PanelConnectingEvents::OnHideConnectEvent(); }
    WaitingSign(const WaitingSign&) = delete;
    WaitingSign& operator=(const WaitingSign&) = delete;
};
