#pragma once

class TimedGacha;

class TimedGachaManager {
public:
    static void Initialize();
    static void UpdateTimeGacha();
    static int CountReady();
    static void Announce();
    static bool WaitsForLesson(const TimedGacha& entry);  // free cases begin only after the upgrade lesson
};
