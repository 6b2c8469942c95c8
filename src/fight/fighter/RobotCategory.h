#pragma once
#include <string_view>
#include <vector>

#include "core/CharacterState.h"
#include "core/RangeData.h"
#include "engine/base/Enum.h"

// The distances that count as close, medium and far for robots of one build.
class Range {
public:
    MEMBER_ENUM(Is, Close, Medium, Far, Out, Undefined)

    RangeData CloseRange, MediumRange, FarRange;
    FIELDS(CloseRange, MediumRange, FarRange)

    Is WithinRange(float distance) const;
};

struct HitData {
    float range = 0;     // metres within which an attack should begin
    float distance = 0;  // metres up to which the attack hits
    FIELDS(range, distance)

    bool IsInRange(float value) const { return value <= range; }
    bool WillHit(float value) const { return value <= distance; }
};

struct MoveData {
    CharacterState move{};
    HitData hit;
    FIELDS(move, hit)

    const HitData& Hit() const { return hit; }
    CharacterState Move() const { return move; }
    bool IsInRange(float value) const { return hit.IsInRange(value); }
    bool WillConnect(float value) const { return hit.WillHit(value); }
};

class RobotCategoryData {
public:
    MEMBER_ENUM(Type, STOUT, TALL, GENERIC)

    Type id{};
    std::vector<MoveData> moves;
    Range range;
    FIELDS(id, moves, range)

    Type ID() const { return id; }
    const MoveData* GetMove(CharacterState move) const;
    bool IsMoveInRange(CharacterState move, float distance) const;
    bool WillMoveConnect(CharacterState move, float distance) const;
    Range::Is GetRange(float distance) const { return range.WithinRange(distance); }
};

class RobotCategoryCollection {
public:
    static constexpr std::string_view ResourcePath = "SOData/RobotCategoryCollection";

    std::vector<RobotCategoryData> robotCategories;  // in the order of RobotCategoryData::Type
    FIELDS(robotCategories)

    const RobotCategoryData* GetCategory(RobotCategoryData::Type category) const;
};
