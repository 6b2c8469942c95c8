#pragma once

// Popups that open by themselves when the player reaches the home screen for the first time in a session.
class SessionStart {
public:
    static bool ShowNext();   // returns false if nothing is left to show
    static bool MayOffer();   // whether an offer may follow; true at most once a day
    static bool ShowLater();  // shows what is new since the last visit to the home screen
    static void Begin();
    // The game has reloaded within a session, and the player may have to choose a show again.
    static void GoOn() { hasNewRules = true; }
    static void End() { shown = 2, wasLedOn = true; }   // the player has followed an announcement, so no others open
    static void HasSeenGifts() { toldOfGifts = true; }  // the player has seen the gifts in his inbox

    // The player has followed a popup to another screen.
    static inline bool wasLedOn = false;

private:
    static bool HasRoom() { return shown < 2; }
    static bool ShowGifts();
    static int shown, next;
    static bool toldOfGifts, hasNewRules;
};
