#pragma once
#include "core/GameTypes.h"
#include "engine/base/Event.h"

struct LaunchEvents {
    static eGameState State() { return m_state; }
    static inline Event<> OnVariablesReady;  // the developers' settings are loaded, but not the player's save
    // Content and save are loaded. The number of starts in the save doesn't include this start yet.
    static inline Event<float /*seconds it took*/> OnLoaded;
    static inline Event<> OnTermsAccepted;
    static inline Event<> OnSessionBegins;  // comes before expired currencies are exchanged
    static inline Event<> OnGameInitializationCompleted;

    static inline Event<eGameState> OnGoTo;  // asks the hub to change to this state
    static inline Event<> OnBeginAnew;       // asks the hub to restart the game within the same process

protected:
    static inline eGameState m_state{};
};
