#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.h"

// Something that acts by the time that passed, also while the program was closed.
class ITimer {
public:
    virtual ~ITimer() = default;
    virtual void TimelyUpdate(double deltaSeconds) = 0;
};

// Tells the timed components of its object how many real seconds have passed since it told them last.
class Timer : public Component {
public:
    float updateRate = 0;  // seconds; 0: never
    std::string timePrefsKey = "DefaultTimeKey";

    void Enabled() override;

private:
    Routine UpdateSeconds();
    double GetDeltaSeconds() const;
};
