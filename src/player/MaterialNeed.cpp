#include "player/MaterialNeed.h"

#include "core/CharacterTypes.h"
#include "core/ItemCategory.h"
#include "player/PlayerData.h"
#include "player/items/ItemInfo.h"
#include "robots/CharacterDetails.h"

namespace {

bool TakesChip(const CharacterDetails& robot, const ItemInfo& chip) {
    auto color = eCharacterColors(chip.Subtype2);
    bool any = color < eCharacterColors::ZADUZOD || color >= eCharacterColors::MAX;
    return (any || robot.m_characterColors == color) && robot.HasLevelsLeft();
}

int PartsFor(const CharacterDetails& robot, const ItemInfo& part) {
    const CharacterRank* rank = robot.m_currentRank < robot.MaxRank() ? robot.CurrentRank() : nullptr;
    if (!rank) return 0;
    for (const CharacterRankUp& need : rank->m_rankUpReq)
        if (Number(need.m_tier) == part.Subtype1 &&
            need.MaterialFor(robot.m_characterColors) == eRankUpMaterialTypes(part.Subtype2))
            return need.m_quantity;
    return 0;
}

MaterialNeed FirstOf(const std::vector<Ptr<CharacterDetails>>& robots, const ItemInfo& material, bool isForNextStep) {
    for (auto& robot : robots) {
        if (material.Item == eItemCategory::CHAR_LEVELUP_MATERIAL && TakesChip(*robot, material)) return {robot, 0};
        const bool takesParts =
            material.Item == eItemCategory::CHAR_RANKUP_MATERIAL && (!isForNextStep || robot->IsRankUpAvailable());
        if (int parts = takesParts ? PartsFor(*robot, material) : 0; parts > 0) return {robot, parts};
    }
    return {};
}

}  // namespace

MaterialNeed MaterialNeed::Of(const ItemInfo& material) {
    return FirstOf(PlayerData::Instance->AllCharacters(), material, false);
}
MaterialNeed MaterialNeed::ForNextStep(const ItemInfo& material, const std::vector<Ptr<CharacterDetails>>& robots) {
    return FirstOf(robots, material, true);
}
