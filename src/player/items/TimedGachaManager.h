#pragma once

class TimedGacha;

// Refills the free loot cases, which the player's inventory holds.
class TimedGachaManager {
public:
    static void Initialize();                   // an entry for each free case of the catalogue
    static void StartClock(TimedGacha& entry);  // it was opened; announces when the next will be there
    // Refills those whose time has come. The first ones wait for no clock: who hears of them finds one to open.
    static void UpdateTimeGacha();
    static int CountReady();                              // to open now
    static void Announce();                               // when each will be there
    static bool WaitsForLesson(const TimedGacha& entry);  // there are none before, so that no clock promises one
};
