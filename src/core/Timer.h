#pragma once
#include <cstdint>
#include <string>

#include "engine/scene/Component.h"

// Something on a scene object that counts real time, while the game is closed as well.
class ITimer {
public:
    virtual ~ITimer() = default;
    virtual void TimelyUpdate(double deltaSeconds) = 0;  // since the last one, even of an earlier run
};

// Tells those on its object how much time has passed: now and then, and at once when the clock has leaped, as after the
// machine has slept.
class Timer : public Component {
public:
    float updateRate = 0;                         // seconds between two readings; 0: never
    std::string timePrefsKey = "DefaultTimeKey";  // the stored setting with the last reading

    void Enabled() override;
    void Update() override;

private:
    Routine UpdateSeconds();
    double GetDeltaSeconds() const;

    std::int64_t seen_ = 0;
};
