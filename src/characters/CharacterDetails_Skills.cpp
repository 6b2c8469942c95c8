#include "characters/CharacterDetails.h"
#include "config/GameVariables.h"
#include "economy/ItemTypes.h"
#include "fight/CharacterState.h"

static constexpr auto Smash = eItemCategory::SKILL_MATERIAL_SMASH, Steal = eItemCategory::SKILL_MATERIAL_STEAL;

RobotSkill CharacterDetails::Skill(eItemCategory chips) const {
    const CHAR_DATA& limits = GameVariables::Instance().CharData;
    const CARD_DAMAGE_DATA& n = GameVariables::Instance().CardDamageVariables;
    if (chips == Smash)
        return {m_iCountAppliedSmashSkill, limits.MAX_SMASH_SKILL_PER_CHAR, n.DAMAGE_SMASH_MIN, n.DAMAGE_SMASH_MAX};
    return {m_iCountAppliedStealSkill, limits.MAX_STEAL_SKILL_PER_CHAR, n.DAMAGE_STEAL_SIG_MIN, n.DAMAGE_STEAL_SIG_MAX};
}

void CharacterDetails::Learn(eItemCategory chips) {
    ++(chips == Smash ? m_iCountAppliedSmashSkill : m_iCountAppliedStealSkill);
}

float CharacterDetails::SmashFactor(CharacterState move) const {
    return move == CharacterState::SpecialMove1 && m_iCountAppliedSmashSkill > 0 ? Skill(Smash).Factor() : 1;
}

float CharacterDetails::StolenShare(CharacterState move) const {
    return move == CharacterState::SpecialMove3 && m_iCountAppliedStealSkill > 0 ? Skill(Steal).Bonus() : 0;
}
