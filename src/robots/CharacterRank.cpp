#include "robots/CharacterRank.h"

#include "core/CharacterTypes.h"

CharacterRankUp::CharacterRankUp() : m_tier(eTierType::TIER_1) {}

eRankUpMaterialTypes CharacterRankUp::MaterialFor(eCharacterColors robotClass) const {
    switch (m_TrnType) {
        case eTrainingTypes::BASIC:
            return eRankUpMaterialTypes::BASIC;
        case eTrainingTypes::ADVANCED:
            return eRankUpMaterialTypes::ADVANCED;
        default:  // the material of the robot's class; a robot without a class needs advanced material instead
            return eRankUpMaterialTypes(Number(robotClass) + Number(eRankUpMaterialTypes::ADVANCED));
    }
}

CharacterRank::Progress CharacterRank::Advance(Progress from, int xp) const {
    from.xp += std::max(xp, 0);
    while (from.level < MaxLevel() && from.xp >= m_characterLeveList[std::size_t(from.level)].m_upgradeXp)
        from.xp -= m_characterLeveList[std::size_t(from.level++)].m_upgradeXp;
    if (from.level >= MaxLevel()) from.xp = 0;
    return from;
}
