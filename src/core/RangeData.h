#pragma once
#include "engine/base/Fields.h"

struct RangeData {
    float minRange = 0, maxRange = 0;
    FIELDS(minRange, maxRange)

    float MinRange() const { return minRange; }
    float MaxRange() const { return maxRange; }
    bool WithinRange(float value) const { return minRange <= value && value <= maxRange; }
    // True only above the range. Values below it don't count.
    bool OutOfBounds(float value) const { return value > maxRange; }
};
