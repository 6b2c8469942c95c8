#pragma once
#include <string_view>
#include <vector>

#include "fight/CharacterState.h"
#include "fight/fighter/Range.h"

// How far an attack reaches.
struct HitData {
    float range = 0;     // the AI starts the attack up to here
    float distance = 0;  // and it hits up to here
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
    void SetMove(CharacterState newMove) { move = newMove; }
    void AddHit(float hitRange, float hitDistance) { hit = {hitRange, hitDistance}; }
    bool IsInRange(float value) const { return hit.IsInRange(value); }
    bool WillConnect(float value) const { return hit.WillHit(value); }
};

// A build of robots, with the reach of its attacks.
class RobotCategoryData {
public:
    MEMBER_ENUM(Type, STOUT, TALL, GENERIC)

    Type id{};
    std::vector<MoveData> moves;  // one entry an attack
    Range range;
    FIELDS(id, moves, range)

    Type ID() const { return id; }
    const Range& RangeInfo() const { return range; }
    const MoveData* GetMove(CharacterState move) const;
    bool HasMove(CharacterState move) const { return GetMove(move); }
    bool IsMoveInRange(CharacterState move, float distance) const;
    bool WillMoveConnect(CharacterState move, float distance) const;
    Range::Is GetRange(float distance) const { return range.WithinRange(distance); }
    float GetRandomRangeDistance() const { return range.GetRandomRangeDistance(); }

    // --- for the tools that make the data
    MoveData& AddMove(CharacterState move);
    void SetID(Type category) { id = category; }
    void ResetMoves() { moves.clear(); }
    // The bands anew from the ranges of the close, medium and far attacks.
    void ComputeMinRanges();
    void ComputeMaxRanges();
    void ComputeAverageRanges();
    void ComputeRanges() { ComputeAverageRanges(); }
    void DisplayRanges() const;  // to the log
};

class RobotCategoryCollection {
public:
    static constexpr std::string_view ResourcePath = "SOData/RobotCategoryCollection";

    std::vector<RobotCategoryData> robotCategories;  // in the order of their numbers
    FIELDS(robotCategories)

    const std::vector<RobotCategoryData>& RobotCategories() const { return robotCategories; }
    const RobotCategoryData* GetCategory(RobotCategoryData::Type category) const;  // null when there is none
    const Range* GetRange(RobotCategoryData::Type category) const;

    RobotCategoryData& AddCategory(RobotCategoryData::Type category);
    void AddRangeAndDistance(RobotCategoryData::Type category, CharacterState move, float hitRange, float hitDistance);
};
