#include <algorithm>

#include "config/GameVariables.h"
#include "core/CharacterTypes.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AbilityKinds.h"
#include "robots/CharacterDetails.h"

using Category = eAbilityCategoryType;
using Trigger = eAbilityTriggerType;
using Power = eAbilityPowerTriggerType;

namespace {

float Lerp(float from, float to, float share) { return from + (to - from) * std::clamp(share, 0.0f, 1.0f); }
bool Has(const auto& list, auto value) { return std::ranges::find(list, value) != list.end(); }

float RankShare(const CharacterDetails& robot) {
    return robot.MaxRank() > 0 ? float(robot.m_currentRank) / float(robot.MaxRank()) : 1;
}

// `factors` are for STAR_1 to STAR_6, and then HERO.
float ForRarity(eRarity rarity, const float (&factors)[7]) {
    switch (rarity) {
        case eRarity::STAR_1:
            return factors[0];
        case eRarity::STAR_2:
            return factors[1];
        case eRarity::STAR_3:
            return factors[2];
        case eRarity::STAR_4:
            return factors[3];
        case eRarity::STAR_5:
            return factors[4];
        case eRarity::STAR_6:
            return factors[5];
        case eRarity::HERO:
            return factors[6];
        default:
            return 1;
    }
}

bool IsStartTrigger(Trigger trigger) {
    return trigger >= Trigger::START_1STAR && trigger <= Trigger::START_UNDERGROUND;
}

}  // namespace

AbilityBase::AbilityBase(const AbilityBase& a_Ability)
    : std::enable_shared_from_this<AbilityBase>(),
      m_eAbility(a_Ability.m_eAbility),
      m_eAbilityType(a_Ability.m_eAbilityType),
      m_duration(a_Ability.m_duration),
      m_durationMax(a_Ability.m_durationMax),
      m_AbilityParam1(a_Ability.m_AbilityParam1),
      m_AbilityParam1Max(a_Ability.m_AbilityParam1Max),
      m_AbilityParamPassive(a_Ability.m_AbilityParamPassive),
      m_AbilityPassivePersistent(a_Ability.m_AbilityPassivePersistent),
      m_eAbilitySoundType(a_Ability.m_eAbilitySoundType),
      m_probability(a_Ability.m_probability),
      m_probabilityMax(a_Ability.m_probabilityMax),
      m_eTriggerType(a_Ability.m_eTriggerType),
      m_triggerOnOppSuccess(a_Ability.m_triggerOnOppSuccess),
      m_nodeDynamicCount(a_Ability.m_nodeDynamicCount),
      m_episodeDynamicCount(a_Ability.m_episodeDynamicCount),
      m_durationCalc(a_Ability.m_durationCalc),
      m_durationMaxCalc(a_Ability.m_durationMaxCalc),
      m_AbilityParam1Calc(a_Ability.m_AbilityParam1Calc),
      m_AbilityParam1MaxCalc(a_Ability.m_AbilityParam1MaxCalc),
      m_probabilityCalc(a_Ability.m_probabilityCalc),
      m_probabilityMaxCalc(a_Ability.m_probabilityMaxCalc),
      m_durationLerped(a_Ability.m_duration),
      m_probabilityLerped(a_Ability.m_probability),
      m_AbilityParam1Lerped(a_Ability.m_AbilityParam1) {}

bool AbilityBase::IsEnhanced() const {
    return (enhanceDuration != -1 && enhanceDuration != 1) || enhanceProbability != 1 || enhanceParam1 != 1;
}

float AbilityBase::Param1() const {
    float factor = enhanceParam1 * synergyParam1 * float(powerCount);
    return AbilityKind::Of(m_eAbilityType).Strengthen(m_AbilityParam1Lerped, factor);
}

float AbilityBase::Factor() const {
    float strength = Param1();
    if (m_eAbilityType >= Category::REDUCE_DAMAGE && m_eAbilityType <= Category::REDUCE_CRITICAL_DAMAGE)
        return strength > 1 ? 0.05f : 1 - strength;
    return AbilityKind::Of(m_eAbilityType).Is(AbilityKind::Leaves) ? strength : 1 + strength;
}
float AbilityBase::ShareInASecond() const {
    // Seconds in which an ability without an end gives its strength once.
    constexpr float Endless = 7.5f;
    return Param1() / (Duration() > 0 ? Duration() : Endless);
}

bool AbilityBase::GetIsBuff(Category category) { return AbilityKind::Of(category).Is(AbilityKind::Buff); }
bool AbilityBase::GetIsDeBuff(Category category) { return AbilityKind::Of(category).Is(AbilityKind::Debuff); }
bool AbilityBase::GetHoldDuringSpecial(Category category) { return AbilityKind::Of(category).Is(AbilityKind::Held); }
bool AbilityBase::IsRate(Category category) { return AbilityKind::Of(category).Is(AbilityKind::Rate); }
int AbilityBase::GetAbilityPlayer(Category category, int playerNum) {
    return AbilityKind::Of(category).Is(AbilityKind::OnOther) ? (playerNum == 1 ? 2 : 1) : playerNum;
}

void AbilityBase::SetVariables(const SharedAbility& slot) {
    m_eTriggerType = slot.abilityTrigger;
    m_triggerOnOppSuccess = slot.onOppSuccess;
    if (m_eTriggerType == Trigger::PASSIVE) isPassive = true;
}
void AbilityBase::SetVariablesPowerAbility(const SharedAbility& slot, float pParam, float pDuration, int pCountMax) {
    SetVariables(slot);
    m_eAbilityPowerTriggerType = slot.abilityPowerTrigger;
    m_eAbilityPowerSpecificTriggerType = slot.abilityPowerSpecificTrigger;
    powerParam = pParam, powerDuration = pDuration, powerCountMax = pCountMax;
    isPowerAbility = true;
}
void AbilityBase::SetVariablesPassiveAbility() {
    m_eTriggerType = Trigger::PASSIVE;
    isPassive = true;
}
void AbilityBase::SetVariablesSigMove(const SignatureMoveAbility&) { m_eTriggerType = Trigger::SPECIFIC_MOVE; }

void AbilityBase::ModifyAbilityParams() {
    if (!a_charRef) return;
    const ABILITY_VARIABLES& rules = GameVariables::Instance().AbilityVariables;
    if (IsStartTrigger(m_eTriggerType)) isCharTypeTrigger = true;
    AdjustDuration(rules);
    AdjustParam(rules);
    if (isPowerAbility) {
        m_AbilityParam1Lerped = powerParam;
        m_durationLerped = powerDuration;
        if (isPassive) isPersistent = m_AbilityPassivePersistent;
    } else if (isPassive || isCharTypeTrigger) {
        m_AbilityParam1Lerped = m_AbilityParamPassive;
        isPersistent = m_AbilityPassivePersistent;
        if (isPersistent) m_durationLerped = -1;
    } else {
        float rank = RankShare(*a_charRef);
        m_durationLerped = Lerp(m_durationCalc, m_durationMaxCalc, rank);
        m_AbilityParam1Lerped = Lerp(m_AbilityParam1Calc, m_AbilityParam1MaxCalc, rank);
    }
}

void AbilityBase::AdjustDuration(const ABILITY_VARIABLES& rules) {
    m_durationCalc = m_duration, m_durationMaxCalc = m_durationMax;
    if (m_duration >= 0 && !Has(rules.IGNORE_CHARSTAT_DURATION, m_eAbility)) {
        float reach = m_duration * rules.ABILITY_CHARSTAT_DURATION;
        float shift = Lerp(-reach, reach, a_charRef->m_AbilityDuration);
        bool isFaster = m_eAbilityType == Category::ENERGY_GAIN || m_eAbilityType == Category::ENERGY_BLEED ||
                        m_eAbilityType == Category::ENERGY_STEAL;
        if (isFaster) shift = -shift;
        m_durationCalc += shift, m_durationMaxCalc += shift;
    }
    if (Has(rules.IGNORE_RARITY_DURATION, m_eAbility)) return;
    float factor = ForRarity(a_charRef->m_characterRarity,
                             {rules.ABILITY_STAR1_DURATION, rules.ABILITY_STAR2_DURATION, rules.ABILITY_STAR3_DURATION,
                              rules.ABILITY_STAR4_DURATION, rules.ABILITY_STAR5_DURATION, rules.ABILITY_STAR6_DURATION,
                              rules.ABILITY_HERO_DURATION});
    m_durationCalc *= factor, m_durationMaxCalc *= factor;
}

void AbilityBase::AdjustParam(const ABILITY_VARIABLES& rules) {
    m_AbilityParam1Calc = m_AbilityParam1, m_AbilityParam1MaxCalc = m_AbilityParam1Max;
    if (!Has(rules.IGNORE_CHARSTAT_PARAM, m_eAbility)) {
        float bonus = Lerp(0, m_AbilityParam1 * rules.ABILITY_CHARSTAT_PARAM, a_charRef->m_AbilityParam);
        m_AbilityParam1Calc += bonus, m_AbilityParam1MaxCalc += bonus;
    }
    if (Has(rules.IGNORE_RARITY_PARAM, m_eAbility)) return;
    float factor = ForRarity(
        a_charRef->m_characterRarity,
        {rules.ABILITY_STAR1_PARAM, rules.ABILITY_STAR2_PARAM, rules.ABILITY_STAR3_PARAM, rules.ABILITY_STAR4_PARAM,
         rules.ABILITY_STAR5_PARAM, rules.ABILITY_STAR6_PARAM, rules.ABILITY_HERO_PARAM});
    m_AbilityParam1Calc *= factor, m_AbilityParam1MaxCalc *= factor;
}

// An ability that acts over time keeps its strength per second when it lasts longer.
void AbilityBase::SetEnhanceDuration(float factor) {
    enhanceDuration = m_durationLerped < 0 ? 1 : factor;
    if (m_durationLerped >= 0 && IsRate(m_eAbilityType)) enhanceParam1 = factor;
}
void AbilityBase::SetEnhanceProbability(float factor) {
    if (IsSure()) return;
    bool isCertain = m_probabilityLerped * factor > 100;
    enhanceProbability = isCertain ? 100 / m_probabilityLerped : factor;
}

void AbilityBase::AdjustSynergyDuration(float factor) {
    if (m_durationLerped < 0) {
        synergyDuration = 1;
        return;
    }
    synergyDuration *= factor;
    if (IsRate(m_eAbilityType)) synergyParam1 *= factor;
}
void AbilityBase::AdjustSynergyProbability(float factor) {
    if (IsSure()) return;
    if (m_probabilityLerped * factor > 100) synergyProbability = 100 / m_probabilityLerped;
    else synergyProbability *= factor;
}
void AbilityBase::AdjustSynergyParam(float factor) {
    synergyParam1 *= factor;
    if (m_eAbilityType == Category::REDUCE_DAMAGE && synergyParam1 * m_AbilityParam1Lerped >= 0.95f)
        synergyParam1 = 0.95f / m_AbilityParam1Lerped;
}
void AbilityBase::AdjustSynergyAll(float factor) {
    AdjustSynergyDuration(factor);
    AdjustSynergyProbability(factor);
    AdjustSynergyParam(factor);
}

void AbilityBase::SetPowerCount(int count) {
    if (std::exchange(powerCount, count) != count)
        PanelGamePlayerEvents::OnAbilityPowerEvent(m_PlayerNum, m_eAbility, m_eAbilityType, count);
}

namespace {

// Rounds halves to the nearest even number.
int Rounded(float value) { return int(std::nearbyint(value)); }

// Whether `powerCount` rises or falls with a value such as the health, or doesn't depend on it.
enum class Way { None, Up, Down };
Way WayOf(Power kind, Power firstHigh, Power lastLow) {
    if (kind < firstHigh || kind > lastLow) return Way::None;
    // Four powers depend on each value, in this order: high, opponent's high, low, opponent's low.
    return (int(kind) - int(firstHigh)) % 4 < 2 ? Way::Up : Way::Down;
}
Way WayOfPair(Power kind, Power firstHigh, Power lastLow) {
    if (kind < firstHigh || kind > lastLow) return Way::None;
    return (int(kind) - int(firstHigh)) % 2 == 0 ? Way::Up : Way::Down;
}

}  // namespace

void AbilityBase::FollowPower(bool isMeant, bool isFalling, int least, float share) {
    if (!isMeant) return;
    float low = float(least), high = float(powerCountMax);
    SetPowerCount(Rounded(isFalling ? Lerp(high, low, share) : Lerp(low, high, share)));
}

void AbilityBase::updatePowerTrigger() { SetPowerCount(std::min(powerCount + 1, powerCountMax)); }
void AbilityBase::updatePowerDifficultyIndex(int index) {
    Way way =
        WayOfPair(m_eAbilityPowerTriggerType, Power::EPISODE_DIFFICULTY_HIGH, Power::EPISODE_DIFFICULTY_ALLIANCE_LOW);
    if (powerCountMax <= 0) return;
    FollowPower(way != Way::None, way == Way::Down, 0,
                float(std::min(index, powerCountMax) + 1) / float(powerCountMax));
}
void AbilityBase::updatePowerFights(int index) {
    Way way = WayOfPair(m_eAbilityPowerTriggerType, Power::FIGHT_NUMBER_HIGH, Power::FIGHT_NUMBER_ALLIANCE_LOW);
    if (powerCountMax <= 0) return;
    FollowPower(way != Way::None, way == Way::Down, 1, float(std::min(index, powerCountMax)) / float(powerCountMax));
}
void AbilityBase::updatePowerEnergy(float energy, float maxEnergy) {
    Way way = WayOf(m_eAbilityPowerTriggerType, Power::ENERGY_HIGH, Power::oppENERGY_LOW);
    FollowPower(way != Way::None && maxEnergy > 0, way == Way::Down, 1, energy / maxEnergy);
}
void AbilityBase::updatePowerHealth(float fraction) {
    Way way = WayOf(m_eAbilityPowerTriggerType, Power::HEALTH_HIGH, Power::oppHEALTH_LOW);
    FollowPower(way != Way::None, way == Way::Down, 1, fraction);
}
void AbilityBase::updatePowerCombo(float combo) {
    Way way = WayOf(m_eAbilityPowerTriggerType, Power::COMBO_HIGH, Power::oppCOMBO_LOW);
    if (powerCountMax <= 0) return;
    FollowPower(way != Way::None, way == Way::Down, 1, std::min(combo, float(powerCountMax)) / float(powerCountMax));
}
void AbilityBase::updatePowerAbilityCount(float count) {
    bool isMeant =
        m_eAbilityPowerTriggerType >= Power::ABILITIES_ACTIVE && m_eAbilityPowerTriggerType <= Power::oppDEBUFFS_ACTIVE;
    if (powerCountMax <= 0) return;
    FollowPower(isMeant, false, 1, std::min(count, float(powerCountMax)) / float(powerCountMax));
}
