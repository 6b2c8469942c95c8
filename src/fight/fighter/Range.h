#pragma once
#include "core/RangeData.h"
#include "engine/base/Enum.h"

// The distances that a robot's build calls close, medium and far.
class Range {
public:
    MEMBER_ENUM(Is, Close, Medium, Far, Out, Undefined)

    RangeData CloseRange, MediumRange, FarRange;
    FIELDS(CloseRange, MediumRange, FarRange)

    Is WithinRange(float distance) const;
};
