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

// How far an attack reaches.
struct HitData {
    float range = 0;     // an attack should begin within this distance
    float distance = 0;  // the attack hits up to this distance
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

// Robots of one build, and the reach of their attacks.
class RobotCategoryData {
public:
    MEMBER_ENUM(Type, STOUT, TALL, GENERIC)

    Type id{};
    std::vector<MoveData> moves;  // one entry for each attack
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

    const RobotCategoryData* GetCategory(RobotCategoryData::Type category) const;  // null when there is none
};
