#pragma once
#include "engine/base/Fields.h"

// A band of distances, both ends included.
struct RangeData {
    float minRange = 0, maxRange = 0;
    FIELDS(minRange, maxRange)

    float MinRange() const { return minRange; }
    float MaxRange() const { return maxRange; }
    bool WithinRange(float value) const { return minRange <= value && value <= maxRange; }
    bool OutOfBounds(float value) const { return value > maxRange; }  // a value below the band is no matter
};
