#pragma once

// Popups that open by themselves on the home screen.
class SessionStart {
public:
    static bool ShowNext();  // opens the next popup of the first visit in a session; returns false if there is none
    static bool MayOffer();  // whether an offer may open now; true at most once a day
    // Opens a popup at later visits: the choice of a show, daily rewards or gifts. Returns false if there is none.
    static bool ShowLater();
    static void Begin();
    // The game has reloaded within a session, and the player may have to choose a show again.
    static void GoOn() { hasNewRules = true; }
    static void End() { shown = 2, wasLedOn = true; }   // the player has followed an announcement, so no others open
    static void HasSeenGifts() { toldOfGifts = true; }  // the player has seen the gifts in the inbox

    // The player has followed a popup to another screen.
    static inline bool wasLedOn = false;

private:
    static bool HasRoom() { return shown < 2; }
    static bool ShowGifts();
    static int shown, next;
    static bool toldOfGifts, hasNewRules;
};
