#pragma once

// Refills the free loot cases.
class TimedGachaManager {
public:
    void Initialize();       // an entry for each free case of the catalogue
    void SetTimedGacha();    // starts the clocks of the empty ones, and announces when they will be there
    void UpdateTimeGacha();  // refills those whose time has come
};
