#pragma once
#include <cstdint>
#include <string>

#include "engine/scene/Component.h"

// `TimelyUpdate` gets the real seconds since its last call, including those while the game was closed.
class ITimer {
public:
    virtual ~ITimer() = default;
    virtual void TimelyUpdate(double deltaSeconds) = 0;
};

// Calls the `ITimer` components of its object regularly, and at once when the clock has jumped.
class Timer : public Component {
public:
    float updateRate = 0;                         // seconds between two calls; 0 means never
    std::string timePrefsKey = "DefaultTimeKey";  // the setting that stores the time of the last call

    void Enabled() override;
    void Update() override;

private:
    Routine UpdateSeconds();
    double GetDeltaSeconds() const;

    std::int64_t seen_ = 0;
};
