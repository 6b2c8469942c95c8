#pragma once

// Whether the game is online, as everybody asks it.
class QVInternetConnection {
public:
    static void StartInternetMonitoring();
    static bool IsInternetConnected();
};
