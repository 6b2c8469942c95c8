#include "robots/CharacterDetails.h"

#include <algorithm>
#include <numeric>

#include "config/GameVariables.h"
#include "core/CharacterState.h"
#include "core/ItemCategory.h"

int CharacterDetails::RoomForCores() const {
    const CHAR_DATA& most = GameVariables::Instance().CharData;
    return std::max(
        0, std::min(most.MAX_OVERDRIVE_ITEM_COUNT - AppliedODMats(), most.MAX_OVERDRIVE_COUNT - m_OverDriveLevel));
}

static constexpr auto Smash = eItemCategory::SKILL_MATERIAL_SMASH, Style = eItemCategory::SKILL_MATERIAL_STYLE,
                      Steal = eItemCategory::SKILL_MATERIAL_STEAL;

RobotSkill CharacterDetails::Skill(eItemCategory chips) const {
    const CHAR_DATA& limits = GameVariables::Instance().CharData;
    const CARD_DAMAGE_DATA& n = GameVariables::Instance().CardDamageVariables;
    float least = n.DAMAGE_SMASH_MIN, greatest = n.DAMAGE_SMASH_MAX;
    if (chips == Smash) return {m_iCountAppliedSmashSkill, limits.MAX_SMASH_SKILL_PER_CHAR, least, greatest};
    if (chips == Style)  // style chips have half the effect of smash chips
        return {m_iCountAppliedStyleSkill, limits.MAX_SMASH_SKILL_PER_CHAR, least, std::midpoint(least, greatest)};
    return {m_iCountAppliedStealSkill, limits.MAX_STEAL_SKILL_PER_CHAR, n.DAMAGE_STEAL_SIG_MIN, n.DAMAGE_STEAL_SIG_MAX};
}

void CharacterDetails::Learn(eItemCategory chips) {
    ++(chips == Smash   ? m_iCountAppliedSmashSkill
       : chips == Style ? m_iCountAppliedStyleSkill
                        : m_iCountAppliedStealSkill);
}

float CharacterDetails::SkillFactor(CharacterState move) const {
    if (move != CharacterState::SpecialMove1 && move != CharacterState::SpecialMove2) return 1;
    RobotSkill skill = Skill(move == CharacterState::SpecialMove1 ? Smash : Style);
    return skill.applied > 0 ? skill.Factor() : 1;
}

float CharacterDetails::StolenShare(CharacterState move) const {
    return move == CharacterState::SpecialMove3 && m_iCountAppliedStealSkill > 0 ? Skill(Steal).Bonus() : 0;
}
