#pragma once
#include "core/RangeData.h"
#include "engine/base/Enum.h"

// The distances that a robot's build calls close, medium and far.
class Range {
public:
    MEMBER_ENUM(Is, Close, Medium, Far, Out, Undefined)

    RangeData CloseRange, MediumRange, FarRange;
    FIELDS(CloseRange, MediumRange, FarRange)

    void SetCloseRange(float min, float max) { CloseRange.Set(min, max); }
    void SetMediumRange(float min, float max) { MediumRange.Set(min, max); }
    void SetFarRange(float min, float max) { FarRange.Set(min, max); }
    float GetRandomRangeDistance() const;
    Is WithinRange(float distance) const;
};
