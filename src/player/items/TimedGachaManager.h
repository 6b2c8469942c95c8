#pragma once

class TimedGacha;

// Refills the free loot cases in the player's inventory.
class TimedGachaManager {
public:
    static void Initialize();  // adds an entry for each free case in the catalogue
    // After a case was opened: starts the time until the next one, and announces it.
    static void StartClock(TimedGacha& entry);
    // Refills the cases whose time has come. The very first ones are available at once.
    static void UpdateTimeGacha();
    static int CountReady();                              // free cases that can be opened now
    static void Announce();                               // announces when each free case will be available
    static bool WaitsForLesson(const TimedGacha& entry);  // free cases begin only after the upgrade lesson
};
