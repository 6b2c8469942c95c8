#pragma once

// What the player hears of by itself when he comes home for the first time in a session: the most useful first, and no
// more than two things. The rest waits on the home screen.
class SessionStart {
public:
    static bool ShowNext();                             // false when there is nothing more to tell
    static bool MayOffer();                             // last of all, and once a day
    static bool ShowLater();                            // on later visits: what has come since
    static void Begin();                                // a new session
    static void GoOn() { hasNewRules = true; }          // the same one, which may have another evening now
    static void End() { shown = 2, wasLedOn = true; }   // he has heard what he wanted
    static void HasSeenGifts() { toldOfGifts = true; }  // in his inbox

    static inline bool wasLedOn = false;  // to what waited for him: then no break comes when he is back

private:
    static bool HasRoom() { return shown < 2; }
    static bool ShowGifts();
    static int shown, next;
    static bool toldOfGifts, hasNewRules;
};
