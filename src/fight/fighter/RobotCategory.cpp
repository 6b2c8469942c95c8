#include "fight/fighter/RobotCategory.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/resources/RecordAsset.h"

RECORD_ASSET(RobotCategoryCollection)

float Range::GetRandomRangeDistance() const { return Random::Game.Range(CloseRange.minRange, FarRange.maxRange); }

Range::Is Range::WithinRange(float distance) const {
    if (FarRange.OutOfBounds(distance)) return Is::Out;
    if (FarRange.WithinRange(distance)) return Is::Far;
    return MediumRange.WithinRange(distance) ? Is::Medium : Is::Close;
}

const MoveData* RobotCategoryData::GetMove(CharacterState move) const {
    auto found = std::ranges::find(moves, move, &MoveData::move);
    return found == moves.end() ? nullptr : &*found;
}
bool RobotCategoryData::IsMoveInRange(CharacterState move, float distance) const {
    const MoveData* data = GetMove(move);
    return data && data->IsInRange(distance);
}
bool RobotCategoryData::WillMoveConnect(CharacterState move, float distance) const {
    const MoveData* data = GetMove(move);
    return data && data->WillConnect(distance);
}

MoveData& RobotCategoryData::AddMove(CharacterState move) { return moves.emplace_back(MoveData{move, {}}); }

namespace {

using enum CharacterState;
const std::vector<CharacterState> closeMoves{LeftPunch, LeftLowercut, LeftUppercut},
    mediumMoves{RightPunch, RightHook, RightLowercut, PowerfulRightHook, DoubleUppercut},
    farMoves{AggressiveRightPunch, PowerfulTurbo};

std::vector<float> RangesOf(const RobotCategoryData& category, const std::vector<CharacterState>& moves) {
    std::vector<float> ranges;
    for (CharacterState move : moves)
        if (const MoveData* data = category.GetMove(move)) ranges.push_back(data->hit.range);
    return ranges;
}

// Each band begins where the one before ends; one without a move stays as it was.
template <class Measure>
void ComputeBands(RobotCategoryData& category, Measure measure) {
    float from = 0;
    for (auto [moves, band] :
         {std::pair(&closeMoves, &category.range.CloseRange), std::pair(&mediumMoves, &category.range.MediumRange),
          std::pair(&farMoves, &category.range.FarRange)}) {
        std::vector<float> ranges = RangesOf(category, *moves);
        if (ranges.empty()) continue;
        float to = measure(ranges);
        band->Set(from, to);
        from = to + 0.000001f;
    }
}

}  // namespace

void RobotCategoryData::ComputeMinRanges() {
    ComputeBands(*this, [](auto& ranges) { return std::ranges::min(ranges); });
}
void RobotCategoryData::ComputeMaxRanges() {
    ComputeBands(*this, [](auto& ranges) { return std::ranges::max(ranges); });
}
void RobotCategoryData::ComputeAverageRanges() {
    ComputeBands(*this, [](auto& ranges) {
        float sum = 0;
        for (float range : ranges) sum += range;
        return sum / float(ranges.size());
    });
}

void RobotCategoryData::DisplayRanges() const {
    for (auto* group : {&closeMoves, &mediumMoves, &farMoves})
        for (CharacterState move : *group)
            if (const MoveData* data = GetMove(move))
                Log::Info("Fight", "{} {}: in range at {}, hits at {}", NameOf(id), NameOf(move), data->hit.range,
                          data->hit.distance);
}

const RobotCategoryData* RobotCategoryCollection::GetCategory(RobotCategoryData::Type category) const {
    return std::size_t(category) < robotCategories.size() ? &robotCategories[std::size_t(category)] : nullptr;
}
const Range* RobotCategoryCollection::GetRange(RobotCategoryData::Type category) const {
    auto found = std::ranges::find(robotCategories, category, &RobotCategoryData::id);
    return found == robotCategories.end() ? nullptr : &found->range;
}
RobotCategoryData& RobotCategoryCollection::AddCategory(RobotCategoryData::Type category) {
    robotCategories.emplace_back().id = category;
    return robotCategories.back();
}
void RobotCategoryCollection::AddRangeAndDistance(RobotCategoryData::Type category, CharacterState move, float hitRange,
                                                  float hitDistance) {
    auto found = std::ranges::find(robotCategories, category, &RobotCategoryData::id);
    RobotCategoryData& data = found == robotCategories.end() ? AddCategory(category) : *found;
    auto known = std::ranges::find(data.moves, move, &MoveData::move);
    (known == data.moves.end() ? data.AddMove(move) : *known).AddHit(hitRange, hitDistance);
}
