#pragma once

// Popups that open by themselves when the player reaches the home screen for the first time in a session. The most
// useful come first, and there are never more than two.
class SessionStart {
public:
    static bool ShowNext();   // shows the next popup; returns false if nothing is left to show
    static bool MayOffer();   // whether an offer may follow; once a day, after everything else
    static bool ShowLater();  // on later visits to the home screen: shows what is new since the last visit
    static void Begin();      // starts a new session
    // Called when the game has reloaded within a session. The player may now have to choose a show to fight for.
    static void GoOn() { hasNewRules = true; }
    static void End() { shown = 2, wasLedOn = true; }   // the player has followed an announcement, so no others open
    static void HasSeenGifts() { toldOfGifts = true; }  // the player has seen the gifts in his inbox

    // The player has followed a popup to another screen. No advert is shown on the way back.
    static inline bool wasLedOn = false;

private:
    static bool HasRoom() { return shown < 2; }
    static bool ShowGifts();
    static int shown, next;
    static bool toldOfGifts, hasNewRules;
};
