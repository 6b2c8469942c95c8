#include "fight/fighter/RobotCategory.h"

#include <algorithm>

#include "engine/resources/RecordAsset.h"

RECORD_ASSET(RobotCategoryCollection)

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

const RobotCategoryData* RobotCategoryCollection::GetCategory(RobotCategoryData::Type category) const {
    return std::size_t(category) < robotCategories.size() ? &robotCategories[std::size_t(category)] : nullptr;
}
