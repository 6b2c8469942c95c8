#include "fight/fighter/AbilityTexts.h"

#include <algorithm>
#include <cmath>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/CardTypes.h"
#include "core/CharacterTypes.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AbilityKinds.h"
#include "fight/fighter/EnhancementData.h"
#include "robots/CharacterDetails.h"

using C = eAbilityCategoryType;
using T = eAbilityTriggerType;

std::string AbilityTexts::GetGameplayAbilityColor(eAbilityCategoryType category, const std::string& text) {
    // DECK_INCREASE_COST and all kinds after it are always shown in red.
    const AbilityKind& kind = AbilityKind::Of(category < C::DECK_INCREASE_COST ? category : C::NONE);
    return "[" + kind.look.fill.Hex() + "]" + text + "[-]";
}

std::string AbilityTexts::GetGameplayAbilityChance(float percent) { return FormatText("{0:0.#}%", percent); }
std::string AbilityTexts::GetGameplayAbilityValue(float fraction) { return FormatText("{0:0.#}%", fraction * 100); }
std::string AbilityTexts::GetGameplayAbilityValuePercent(float multiplier) {
    return FormatText("{0:0.#}%", (multiplier - 1) * 100);
}
std::string AbilityTexts::GetGameplayAbilityDuration(float seconds) {
    return seconds < 0 ? Localize("k_ABILITY_WHOLE_FIGHT") : Localize("k_ABILITY_SECONDS", seconds);
}
std::string AbilityTexts::GetGameplayAbilityValueHealth(float multiplier, float value, bool bleed) {
    const CARD_DAMAGE_DATA& damage = GameVariables::Instance().CardDamageVariables;
    return FormatText("{0:n0}", int(std::ceil((bleed ? damage.DAMAGE_ABILITY_BLEED : damage.DAMAGE_ABILITY_REGEN) *
                                              multiplier * value)));
}

std::string AbilityTexts::GetPowerAbilityName(eCharacterNames character) {
    return Localize("k_ABILITY_POWER_" + std::string(NameOf(character)));
}
std::string AbilityTexts::GetPowerAbilityTrigger(eAbilityPowerTriggerType trigger) {
    return "[40FF80]" + Localize("k_ABILITY_POWER_T_" + std::string(NameOf(trigger))) + "[-]";
}
std::string AbilityTexts::GetSignatureMoveAbilityName(eMyButton move) {
    std::string key = "k_" + std::string(NameOf(move));
    return Localization::Has(key) ? ToUpper(Localize(key)) : "";
}

std::string AbilityTexts::GetGameplayAbilityTriggerName(eAbilityTriggerType trigger, bool opponent, eMyButton move) {
    if (move != eMyButton::NONE) return GetSignatureMoveAbilityName(move);
    struct Row {
        T trigger;
        // Text keys without "k_ABILITY_"; `others`: for triggers by the opponent, null if the text is the same.
        const char *own, *others;
    };
    static constexpr Row rows[] = {
        {T::BLOCK_SUCCESS, "TRIGGER_BLOCK", "TRIGGER_BLOCK_OPP"},
        {T::TAP_SWIPE_SUCCESS, "TRIGGER_TAP", "TRIGGER_TAP_OPP"},
        {T::SPECIAL_SUCCESS, "TRIGGER_SPECIAL_SUCCESS", "TRIGGER_SPECIAL_SUCCESS_OPPONENT"},
        {T::CHARGE_SUCESS, "TRIGGER_CHARGE", "TRIGGER_CHARGE_OPP"},
        {T::SHARED_SP_SUCCESS, "TRIGGER_SPECIAL", "TRIGGER_SPECIAL_OPP"},
        {T::SIGNATURE_SUCCESS, "TRIGGER_SIG", "TRIGGER_SIG_OPP"},
        {T::REVERSE_SUCCESS, "TRIGGER_REVERSAL", "TRIGGER_REVERSAL_OPP"},
        {T::COMBO_NUMBER, "TRIGGER_COMBO", "TRIGGER_COMBO_OPP"},
        {T::LOW_HEALTH, "TRIGGER_HEALTH_LOW", "TRIGGER_HEALTH_LOW_OPP"},
        {T::FULL_ENERGY, "TRIGGER_ENERGY_FULL", "TRIGGER_ENERGY_FULL_OPP"},
        {T::PIN_BREAK, "TRIGGER_PIN_BREAK", "TRIGGER_PIN_BREAK_OPP"},
        {T::SUBMISSION_SUCCESS, "TRIGGER_SUBMISSION", "TRIGGER_SUBMISSION_OPP"},
        {T::TAUNT_SUCCESS, "TRIGGER_TAUNT", "TRIGGER_TAUNT_OPP"},
        {T::PARRY_SUCCESS, "TRIGGER_PARRY", "TRIGGER_PARRY_OPP"},
        {T::DODGE_SUCCESS, "TRIGGER_DODGE", "TRIGGER_DODGE_OPP"},
        {T::PASSIVE, "PASSIVE", "PASSIVE_OPP"},
        {T::HIT_SUCCESS, "TRIGGER_HIT", "TRIGGER_HIT_OPP"},
        {T::CRITICAL_HIT_SUCCESS, "TRIGGER_CRITICAL", "TRIGGER_CRITICAL_OPP"},
        {T::INIT_ALL, "TRIGGER_INIT_ALL", "TRIGGER_INIT_ALL_OPP"},
        {T::INIT_CHARGE, "TRIGGER_INIT_CHARGE", "TRIGGER_INIT_CHARGE_OPP"},
        {T::INIT_SHARED_SP, "TRIGGER_INIT_SPECIAL", "TRIGGER_INIT_SPECIAL_OPP"},
        {T::INIT_SIGNATURE, "TRIGGER_INIT_SIGNATURE", "TRIGGER_INIT_SIGNATURE_OPP"},
        {T::INIT_SUPER, "TRIGGER_INIT_SUPER", "TRIGGER_INIT_SUPER_OPP"},
        {T::ABILITY_ALL, "TRIGGER_ABILITY_ALL", "TRIGGER_ABILITY_ALL_OPP"},
        {T::ABILITY_BUFF, "TRIGGER_ABILITY_BUFF", "TRIGGER_ABILITY_BUFF_OPP"},
        {T::ABILITY_DEBUFF, "TRIGGER_ABILITY_DEBUFF", "TRIGGER_ABILITY_DEBUFF_OPP"},
        {T::NODQ_SUCCESS, "TRIGGER_NODQ", "TRIGGER_NODQ_OPP"},
        {T::TAG_SUCCESS, "TRIGGER_TAG", "TRIGGER_TAG_OPP"},
        {T::BIG_DAMAGE, "TRIGGER_BIG_DAMAGE", "TRIGGER_BIG_DAMAGE_OPP"},
        {T::START_MATCH, "TRIGGER_START_MATCH", nullptr},
        {T::START_MATCH_LOWHEALTH, "TRIGGER_START_MATCH_LOWHEALTH", nullptr},
        {T::SUPER_SUCCESS, "TRIGGER_SUPER_SUCCESS", "TRIGGER_SUPER_SUCCESS_OPP"},
        {T::DASH_BACK, "TRIGGER_DASH_BACK", "TRIGGER_DASH_BACK_OPP"},
        {T::T2T_MISS, "TRIGGER_T2T_MISS", "TRIGGER_T2T_MISS_OPP"},
        {T::CHARGE_MISS, "TRIGGER_CHARGE_MISS", "TRIGGER_CHARGE_MISS_OPP"},
        {T::SHARED_SP_MISS, "TRIGGER_SHARED_SP_MISS", "TRIGGER_SHARED_SP_MISS_OPP"},
        {T::SIGNATURE_MISS, "TRIGGER_SIGNATURE_MISS", "TRIGGER_SIGNATURE_MISS_OPP"},
        {T::START_1STAR, "TRIGGER_START_1STAR_OPP", nullptr},
        {T::START_2STAR, "TRIGGER_START_2STAR_OPP", nullptr},
        {T::START_3STAR, "TRIGGER_START_3STAR_OPP", nullptr},
        {T::START_4STAR, "TRIGGER_START_4STAR_OPP", nullptr},
        {T::START_5STAR, "TRIGGER_START_5STAR_OPP", nullptr},
        {T::START_TTL, "TRIGGER_START_TTL_OPP", nullptr},
        {T::START_SHOW_1, "TRIGGER_START_DUVIZIRUD_OPP", nullptr},
        {T::START_SHOW_2, "TRIGGER_START_VEDEZADUZ_OPP", nullptr},
        {T::START_SHOW_3, "TRIGGER_START_ZURERARIDUZ_OPP", nullptr},
        {T::START_ZADUZOD, "TRIGGER_START_BRAWLER_OPP", nullptr},
        {T::START_SCRAPYARD, "TRIGGER_START_WILDCARD_OPP", nullptr},
        {T::START_PRECISION, "TRIGGER_START_TECHNICIAN_OPP", nullptr},
        {T::START_COMBAT, "TRIGGER_START_IRONBACK_OPP", nullptr},
        {T::START_HITECH, "TRIGGER_START_SKYLEAPER_OPP", nullptr},
        {T::START_UNDERGROUND, "TRIGGER_START_DAZZLER_OPP", nullptr},
        {T::CROSS_MISS, "TRIGGER_CROSS_MISS", "TRIGGER_CROSS_OPPONENT_MISS"},
        {T::CROSS_SUCCESS, "TRIGGER_CROSS", "TRIGGER_CROSS_OPPONENT"},
        {T::HEAVY_ATTACK_MISS, "TRIGGER_HEAVY_MISS", "TRIGGER_HEAVY_OPPONENT_MISS"},
        {T::HEAVY_ATTACK_SUCCESS, "TRIGGER_HEAVY", "TRIGGER_HEAVY_OPPONENT"},
        {T::HEAVY_COUNTER_HIT, "TRIGGER_COUNTER_HEAVY", "TRIGGER_COUNTER_HEAVY_OPPONENT"},
        {T::JAB_MISS, "TRIGGER_JAB_MISS", "TRIGGER_JAB_OPPONENT_MISS"},
        {T::JAB_SUCCESS, "TRIGGER_JAB", "TRIGGER_JAB_OPPONENT"},
        {T::LIGHT_ATTACK_MISS, "TRIGGER_LIGHT_MISS", "TRIGGER_LIGHT_OPPONENT_MISS"},
        {T::LIGHT_ATTACK_SUCCESS, "TRIGGER_LIGHT", "TRIGGER_LIGHT_OPPONENT"},
        {T::LIGHT_COUNTER_HIT, "TRIGGER_COUNTER_LIGHT", "TRIGGER_COUNTER_LIGHT_OPPONENT"},
    };
    if (trigger == T::SPECIFIC_MOVE) return "SIGNATURE MOVE";
    if (trigger == T::TIME_INTERVAL)
        return Localize("k_ABILITY_TRIGGER_TIME_INTERVAL",
                        GameVariables::Instance().AbilityVariables.ABILITY_TIME_INTERVAL);
    for (const Row& row : rows)
        if (row.trigger == trigger)
            return Localize(std::string("k_ABILITY_") + (opponent && row.others ? row.others : row.own));
    return {};
}

float AbilityTexts::GetGameplayAbilityTriggerSynergy(const RobotStats& stats, const AbilityBase& ability) {
    AbilityKind::Boost boost = AbilityKind::BoostOf(ability.m_eTriggerType);
    return boost ? stats.*boost : 1;
}

float AbilityTexts::GetGameplayAbilitySpecificAbility(const RobotStats& stats, const AbilityBase& ability) {
    const AbilityKind& kind = AbilityKind::Of(ability.m_eAbilityType);
    return (kind.chance ? stats.*kind.chance : 1) * (kind.also ? stats.*kind.also : 1);
}

namespace {

float InPercent(float value) { return std::min(100.0f, std::max(0.0f, value)); }
bool StartsForSure(T trigger, float chance) { return trigger == T::START_MATCH && chance >= 100; }
bool StartsWithAFight(T trigger) { return trigger >= T::START_1STAR && trigger <= T::START_UNDERGROUND; }

// The chance in percent. `full` includes the bonuses for this kind of ability and for its trigger, and the bonus of the
// map node.
struct Chances {
    float base, full;
    Chances(bool useSynergy, const RobotStats& robot, const AbilityBase& ability, const EnhancementData* enhancement) {
        if (!useSynergy) {
            base = full = InPercent(ability.Probability());
            return;
        }
        bool buff = ability.GetIsBuff();
        base = InPercent(ability.Probability() *
                         (buff ? robot.m_BuffProbabilitySynergy : robot.m_DebuffProbabilitySynergy) *
                         (buff ? robot.m_BuffProficiencySynergy : robot.m_DebuffProficiencySynergy) *
                         robot.m_AbilityProbabilitySynergy * robot.m_AbilityProficiencySynergy);
        float place = enhancement ? enhancement->GetAbilityProbability(ability.m_eAbilityType) : 1;
        full = std::min(100.0f, place * AbilityTexts::GetGameplayAbilitySpecificAbility(robot, ability) * base *
                                    AbilityTexts::GetGameplayAbilityTriggerSynergy(robot, ability));
    }
};

const char* SentenceOf(T trigger) {
    if (trigger == T::TIME_INTERVAL) return "k_ABILITY_TRIGGER_TIME_DESC";
    bool lasts = trigger == T::LOW_HEALTH || trigger == T::FULL_ENERGY;
    return lasts ? "k_ABILITY_TRIGGER_STATE_DESC" : "k_ABILITY_TRIGGER_DESC";
}

std::string Sentence(const char* key, float chance, const AbilityBase& ability, const std::string& name,
                     eMyButton move) {
    std::string trigger =
        AbilityTexts::GetGameplayAbilityTriggerName(ability.m_eTriggerType, ability.m_triggerOnOppSuccess, move);
    if (ability.m_eTriggerType != T::TIME_INTERVAL) trigger = ToUpper(trigger);
    return Localize(key, AbilityTexts::GetGameplayAbilityChance(chance),
                    ToUpper(AbilityTexts::GetGameplayAbilityColor(ability.m_eAbilityType, name)),
                    "[00FF00]" + trigger + "[-]");
}

}  // namespace

std::string AbilityTexts::GetGameplayAbilityTriggerDesc(bool useSynergy, const RobotStats& stats,
                                                        const AbilityBase& ability,
                                                        const EnhancementData* enhancement) {
    Chances chances(useSynergy, stats, ability, enhancement);
    float chance = chances.base;
    T trigger = ability.m_eTriggerType;
    const char* key = SentenceOf(trigger);
    if (StartsWithAFight(trigger)) key = "k_ABILITY_TRIGGER_START_DESC", chance = chances.full;
    else if ((trigger >= T::INIT_ALL && trigger <= T::INIT_SIGNATURE) || trigger == T::INIT_SUPER)
        key = "k_ABILITY_TRIGGER_SIG_MOVE_DESC", chance = chances.full;
    else if (trigger >= T::CROSS_MISS) chance = chances.full;
    else if (trigger == T::PASSIVE) key = "k_ABILITY_TRIGGER_PASSIVE_DESC";
    if (StartsForSure(trigger, chance)) key = "k_ABILITY_TRIGGER_ALWAYS_DESC";
    return Sentence(key, chance, ability, GetGameplayAbilityName(ability.m_eAbility), eMyButton::NONE);
}

std::string AbilityTexts::GetSignatureMoveAbilityTriggerDesc(bool useSynergy, const RobotStats& stats,
                                                             const AbilityBase& ability, eMyButton move,
                                                             bool triggerDuring, const EnhancementData* enhancement) {
    Chances chances(useSynergy, stats, ability, enhancement);
    bool hasName = move != eMyButton::NONE;
    const char* key = triggerDuring ? hasName ? "k_ABILITY_TRIGGER_SIG_MOVE_DESC" : "k_ABILITY_TRIGGER_DURING_MOVE_DESC"
                      : hasName     ? "k_ABILITY_TRIGGER_DESC"
                                    : "k_ABILITY_TRIGGER_MOVE_DESC";
    return Sentence(key, chances.full, ability, GetGameplayAbilityName(ability.m_eAbility), move);
}

std::string AbilityTexts::GetGameplayPowerAbilityTriggerDesc(const CharacterDetails& details,
                                                             const AbilityBase& ability) {
    float chance = InPercent(ability.Probability());
    const char* key = StartsWithAFight(ability.m_eTriggerType)        ? "k_ABILITY_TRIGGER_START_DESC"
                      : ability.m_eTriggerType == T::PASSIVE          ? "k_ABILITY_TRIGGER_PASSIVE_DESC"
                      : StartsForSure(ability.m_eTriggerType, chance) ? "k_ABILITY_TRIGGER_ALWAYS_DESC"
                                                                      : SentenceOf(ability.m_eTriggerType);
    return Sentence(key, chance, ability, GetPowerAbilityName(details.m_eNames), eMyButton::NONE);
}

// Falls back to the general description if the ability has none for its kind of trigger.
std::string AbilityTexts::GetAbilityEffect(bool useSynergy, const RobotStats& stats, const AbilityBase& ability,
                                           const EnhancementData* enhancement) {
    using enum eAbilityTriggerType;
    const eAbilityTriggerType trigger = ability.m_eTriggerType;
    const bool isPassive = trigger == PASSIVE || (trigger >= START_1STAR && trigger <= START_UNDERGROUND),
               isDuringMove = (trigger >= INIT_ALL && trigger <= INIT_SIGNATURE) || trigger == INIT_SUPER;
    std::string text;
    if (isPassive) text = AbilityTexts::GetGameplayAbilityPassiveDesc(useSynergy, stats, ability, enhancement);
    if (isDuringMove) text = AbilityTexts::GetGameplayAbilityDesc(useSynergy, stats, ability, true, enhancement);
    return text.empty() ? AbilityTexts::GetGameplayAbilityDesc(useSynergy, stats, ability, false, enhancement) : text;
}
