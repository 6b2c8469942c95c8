#pragma once
#include "core/GameTypes.h"
#include "engine/base/Event.h"

// How far this run of the program is. The hub derives from it; everybody else asks and listens here.
struct LaunchEvents {
    static eGameState State() { return m_state; }
    static inline Event<> OnVariablesReady;                        // the makers' own; the save is not read yet
    static inline Event<float /*seconds that it took*/> OnLoaded;  // content and save; this start is not counted yet
    static inline Event<> OnTermsAccepted;
    static inline Event<> OnSessionBegins;  // he has what he had at the end of the last one
    static inline Event<> OnGameInitializationCompleted;

    // --- asks the hub
    static inline Event<eGameState> OnGoTo;  // a fight, or the menu
    static inline Event<> OnBeginAnew;       // the program starts over, within its process

protected:
    static inline eGameState m_state{};
};
