#pragma once
#include "core/GameTypes.h"
#include "engine/base/Event.h"

// Progress of the program's start. The hub derives from this class, and other code uses it to ask and to subscribe.
struct LaunchEvents {
    static eGameState State() { return m_state; }
    static inline Event<> OnVariablesReady;  // the developers' settings are loaded, but not the player's save
    // Content and save are loaded; this start isn't counted yet.
    static inline Event<float /*seconds it took*/> OnLoaded;
    static inline Event<> OnTermsAccepted;
    static inline Event<> OnSessionBegins;  // comes before this start converts money or items
    static inline Event<> OnGameInitializationCompleted;

    // --- requests to the hub
    static inline Event<eGameState> OnGoTo;  // starts a fight or returns to the menu
    static inline Event<> OnBeginAnew;       // restarts the game within the same process

protected:
    static inline eGameState m_state{};
};
