#pragma once

class TimedGacha;

// Refills the free loot cases in the player's inventory.
class TimedGachaManager {
public:
    static void Initialize();  // adds an entry for each free case in the catalogue
    static void UpdateTimeGacha();
    static int CountReady();  // free cases that can be opened now
    static void Announce();
    static bool WaitsForLesson(const TimedGacha& entry);  // free cases begin only after the upgrade lesson
};
