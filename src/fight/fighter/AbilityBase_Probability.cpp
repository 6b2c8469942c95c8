#include <algorithm>

#include "config/GameVariables.h"
#include "core/AbilityTypes.h"
#include "core/CharacterTypes.h"
#include "fight/fighter/AbilityBase.h"
#include "robots/CharacterDetails.h"

using Trigger = eAbilityTriggerType;

namespace {

struct Chance {
    float least, most;
};

#define CHANCE_OF(trigger, prefix) \
    case Trigger::trigger:         \
        return {rules.prefix##_Prob, rules.prefix##_ProbMax};
#define CHANCE(name) CHANCE_OF(name, name)

Chance ChanceOf(Trigger trigger, const ABILITY_VARIABLES& rules) {
    if (trigger >= Trigger::START_1STAR && trigger <= Trigger::START_TTL)
        return {rules.START_CHAR_RARITY_Prob, rules.START_CHAR_RARITY_ProbMax};
    if (trigger >= Trigger::START_SHOW_1 && trigger <= Trigger::START_SHOW_3)
        return {rules.START_CHAR_SHOW_Prob, rules.START_CHAR_SHOW_ProbMax};
    if (trigger >= Trigger::START_ZADUZOD && trigger <= Trigger::START_UNDERGROUND)
        return {rules.START_CHAR_CLASS_Prob, rules.START_CHAR_CLASS_ProbMax};
    switch (trigger) {
        CHANCE(BLOCK_SUCCESS)
        CHANCE(TAP_SWIPE_SUCCESS)
        CHANCE_OF(CROSS_SUCCESS, TAP_SWIPE_SUCCESS)
        CHANCE_OF(HEAVY_ATTACK_SUCCESS, TAP_SWIPE_SUCCESS)
        CHANCE_OF(JAB_SUCCESS, TAP_SWIPE_SUCCESS)
        CHANCE_OF(LIGHT_ATTACK_SUCCESS, TAP_SWIPE_SUCCESS)
        CHANCE(SPECIAL_SUCCESS)
        CHANCE(CHARGE_SUCESS)
        CHANCE(SHARED_SP_SUCCESS)
        CHANCE(SIGNATURE_SUCCESS)
        CHANCE(REVERSE_SUCCESS)
        CHANCE(COMBO_NUMBER)
        CHANCE(LOW_HEALTH)
        CHANCE(FULL_ENERGY)
        CHANCE(PIN_BREAK)
        CHANCE(SUBMISSION_SUCCESS)
        CHANCE(TAUNT_SUCCESS)
        CHANCE(PARRY_SUCCESS)
        CHANCE(DODGE_SUCCESS)
        CHANCE(PASSIVE)
        CHANCE(HIT_SUCCESS)
        CHANCE(SPECIFIC_MOVE)
        CHANCE(CRITICAL_HIT_SUCCESS)
        CHANCE(INIT_ALL)
        CHANCE(INIT_CHARGE)
        CHANCE(INIT_SHARED_SP)
        CHANCE(INIT_SIGNATURE)
        CHANCE_OF(INIT_SUPER, INIT_SIGNATURE)
        CHANCE(ABILITY_ALL)
        CHANCE(ABILITY_BUFF)
        CHANCE(ABILITY_DEBUFF)
        CHANCE(NODQ_SUCCESS)
        CHANCE(TAG_SUCCESS)
        CHANCE(BIG_DAMAGE)
        CHANCE(START_MATCH)
        CHANCE(START_MATCH_LOWHEALTH)
        CHANCE(TIME_INTERVAL)
        CHANCE(SUPER_SUCCESS)
        CHANCE(DASH_BACK)
        CHANCE(T2T_MISS)
        CHANCE_OF(CROSS_MISS, T2T_MISS)
        CHANCE_OF(HEAVY_ATTACK_MISS, T2T_MISS)
        CHANCE_OF(JAB_MISS, T2T_MISS)
        CHANCE_OF(LIGHT_ATTACK_MISS, T2T_MISS)
        CHANCE(CHARGE_MISS)
        CHANCE(SHARED_SP_MISS)
        CHANCE(SIGNATURE_MISS)
        CHANCE_OF(HEAVY_COUNTER_HIT, COUNTER_ATTACK_SUCCESS)
        CHANCE_OF(LIGHT_COUNTER_HIT, COUNTER_ATTACK_SUCCESS)
        CHANCE(ATTACK_PRESSED)
        default:
            return {100, 100};
    }
}

float ForRarity(eRarity rarity, const ABILITY_VARIABLES& rules) {
    switch (rarity) {
        case eRarity::STAR_1:
            return rules.ABILITY_STAR1_PROB;
        case eRarity::STAR_2:
            return rules.ABILITY_STAR2_PROB;
        case eRarity::STAR_3:
        case eRarity::RISING_STAR:
            return rules.ABILITY_STAR3_PROB;
        case eRarity::STAR_4:
            return rules.ABILITY_STAR4_PROB;
        case eRarity::STAR_5:
        case eRarity::STAR_6:
            return rules.ABILITY_STAR5_PROB;
        case eRarity::HERO:
            return rules.ABILITY_HERO_PROB;
        default:
            return 1;
    }
}

float Percent(float value) { return value <= 0 ? 1 : std::min(value, 100.0f); }
bool Has(const std::vector<Trigger>& list, Trigger trigger) { return std::ranges::find(list, trigger) != list.end(); }

}  // namespace

void AbilityBase::SetProbabilities(eRarity rarity) {
    if (dynamicProbabilitySet) return;
    const ABILITY_VARIABLES& rules = GameVariables::Instance().AbilityVariables;
    Chance chance = ChanceOf(m_eTriggerType, rules);
    m_probability = chance.least, m_probabilityMax = chance.most;

    float stat = a_charRef ? a_charRef->m_AbilityProb : 0.5f, reach = chance.least * rules.ABILITY_CHARSTAT_PROB;
    float shift = Has(rules.IGNORE_CHARSTAT_PROB, m_eTriggerType) ? 0 : reach * (2 * std::clamp(stat, 0.0f, 1.0f) - 1);
    float factor = Has(rules.IGNORE_RARITY_PROB, m_eTriggerType) ? 1 : ForRarity(rarity, rules);
    if (m_triggerOnOppSuccess && !Has(rules.IGNORE_OPP_PROB, m_eTriggerType)) factor *= rules.ABILITY_OPP_PROB;
    m_probabilityCalc = Percent((chance.least + shift) * factor);
    m_probabilityMaxCalc = Percent((chance.most + shift) * factor);

    if (a_charRef) {
        float rank = a_charRef->MaxRank() > 0 ? float(a_charRef->m_currentRank) / float(a_charRef->MaxRank()) : 1;
        m_probabilityLerped =
            m_probabilityCalc + (m_probabilityMaxCalc - m_probabilityCalc) * std::clamp(rank, 0.0f, 1.0f);
    }
    if (isPassive || isPowerAbility) m_probabilityLerped = 100;
}
