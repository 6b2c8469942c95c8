#pragma once

// Whether the game is online, as everybody asks it.
class QVInternetConnection {
public:
    static void StartInternetMonitoring();
    static void StopInternetMonitoring();
    static void ResumeInternetMonitoring() { StartInternetMonitoring(); }
    static void PauseInternetMonitoring();
    static bool IsInternetConnected();
};
