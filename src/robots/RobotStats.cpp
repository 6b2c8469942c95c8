#include "robots/RobotStats.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "core/CharacterTypes.h"
#include "core/GameTypes.h"
#include "core/PlayedMode.h"
#include "core/SynergyTypes.h"
#include "robots/CharacterDetails.h"
#include "robots/SynergyCollection.h"

namespace {

using Stat = eCharStatTypeID;
using Factors = CharacterSynergyFactors;

constexpr std::pair<Stat, float RobotStats::*> ofStats[] = {{Stat::Health, &RobotStats::health},
                                                            {Stat::Damage, &RobotStats::damage},
                                                            {Stat::CriticalRate, &RobotStats::critPercent},
                                                            {Stat::CriticalDamage, &RobotStats::critDamage},
                                                            {Stat::Block, &RobotStats::blockPrevent},
                                                            {Stat::EnergyGain, &RobotStats::energyGain},
                                                            {Stat::HealthRegen, &RobotStats::healthRegen}};
constexpr std::pair<Stat, float Factors::*> ofAbilities[] = {
    {Stat::AbilityDuration, &Factors::m_AbilityDurationSynergy},
    {Stat::AbilityProbability, &Factors::m_AbilityProbabilitySynergy},
    {Stat::AbilityPower, &Factors::m_AbilityPowerSynergy},
    {Stat::AbilityProficiency, &Factors::m_AbilityProficiencySynergy},
    {Stat::BuffDuration, &Factors::m_BuffDurationSynergy},
    {Stat::BuffProbability, &Factors::m_BuffProbabilitySynergy},
    {Stat::BuffPower, &Factors::m_BuffPowerSynergy},
    {Stat::BuffProficiency, &Factors::m_BuffProficiencySynergy},
    {Stat::DebuffDuration, &Factors::m_DebuffDurationSynergy},
    {Stat::DebuffProbability, &Factors::m_DebuffProbabilitySynergy},
    {Stat::DebuffPower, &Factors::m_DebuffPowerSynergy},
    {Stat::DebuffProficiency, &Factors::m_DebuffProficiencySynergy},
    {Stat::HealthAbilityBoost, &Factors::m_HealthAbilityBoostSynergy},
    {Stat::EnergyAbilityBoost, &Factors::m_EnergyAbilityBoostSynergy},
    {Stat::CriticalAbilityBoost, &Factors::m_CriticalAbilityBoostSynergy},
    {Stat::DamageAbilityBoost, &Factors::m_DamageAbilityBoostSynergy},
    {Stat::StrikeAbilityBoost, &Factors::m_StrikeAbilityBoostSynergy},
    {Stat::ChargeAbilityBoost, &Factors::m_ChargeAbilityBoostSynergy},
    {Stat::SpecialMoveAbilityBoost, &Factors::m_SpecialMoveAbilityBoostSynergy},
    {Stat::SignatureMoveAbilityBoost, &Factors::m_SignatureMoveAbilityBoostSynergy},
    {Stat::BleedAbilityBoost, &Factors::m_BleedAbilityBoostSynergy},
    {Stat::NoReverseBoost, &Factors::m_NoReverseBoostSynergy},
    {Stat::CriticalNextBoost, &Factors::m_CriticalNextBoostSynergy},
    {Stat::RandomAbilityBoost, &Factors::m_RandomAbilityBoostSynergy},
    {Stat::HeavyAttackBasedAbilityBoost, &Factors::m_HeavyAttackBasedAbilityBoostSynergy},
    {Stat::LightAttackBasedAbilityBoost, &Factors::m_LightAttackBasedAbilityBoostSynergy},
    {Stat::CrossAttackBasedAbilityBoost, &Factors::m_CrossAttackBasedAbilityBoostSynergy},
    {Stat::JabAttackBasedAbilityBoost, &Factors::m_JabAttackBasedAbilityBoostSynergy},
    {Stat::ReduceOppStatAbilityBoost, &Factors::m_ReduceOppStatAbilityBoostSynergy},
    {Stat::AIBlockReduce, &Factors::m_AIBlockReduceSynergy},
    {Stat::AIDifficultyReduce, &Factors::m_AIDifficultyReduceSynergy}};

float RobotStats::*Find(Stat name) {
    auto row = std::ranges::find(ofStats, name, &std::pair<Stat, float RobotStats::*>::first);
    return row == std::end(ofStats) ? nullptr : row->second;
}

// The stats in `gains` are percentages.
void AddSynergy(RobotStats& gains, const SynergyData& data, eRarity rarity, float count) {
    float t = CharacterDetails::getRarityLerpSynergyValue(rarity);
    float percent = StatRange{data.m_fStatBoost, data.m_fStatBoostMax}.At(t) * count;
    gains.rating += StatRange{data.m_fRatingBoost, data.m_fRatingBoostMax}.At(t) * count;
    if (auto stat = Find(data.m_eStatType)) gains.*stat += percent;
    for (const auto& [stat, factor] : ofAbilities)
        if (stat == data.m_eStatType) gains.*factor += percent / 100;
}

RobotStats GainsFrom(const RobotTeam& team, const CharacterDetails& robot, eGameMode mode) {
    RobotStats gains;
    for (const auto& giver : team) {
        if (!giver) continue;
        for (const SynergyConfig& synergy : giver->m_SynergyList)
            if (int count = synergy.Valid(robot) ? HelpersOf(*giver, synergy, team, mode) : 0)
                AddSynergy(gains, *synergy.m_SynergyData, robot.m_characterRarity, float(count));
    }
    return gains;
}

RobotStats Boosted(const CharacterDetails& robot) {
    RobotStats stats = robot.OwnStats();
    if (robot.IsPlayers() && RobotHelp::ofPlayer) RobotHelp::ofPlayer->Raise(stats, robot);
    return stats;
}

// In percent: positive if the robot's class beats that of the opponent, negative if it loses.
StatBoost BoostOfClass(int bonus) {
    const CLASS_BONUS_CONFIG& config = GameVariables::Instance().ClassBonusConfig;
    if (bonus == 0) return {};
    StatBoost boost = bonus > 0 ? config.PositiveBonus : config.NegativeBonus;
    ForEachField(boost, [&](std::string_view, float& percent) { percent = float(bonus) * std::abs(percent); });
    return boost;
}

// In versus, only fights between rivals have a class bonus.
int BonusAgainst(const CharacterDetails* opponent, const CharacterDetails& robot, eGameMode mode) {
    return opponent && mode != eGameMode::PVP_EVENT
               ? CharacterDetails::checkClassBonus(robot.m_characterColors, opponent->m_characterColors)
               : 0;
}

}  // namespace

int HelpersOf(const CharacterDetails& robot, const SynergyConfig& synergy, const RobotTeam& team, eGameMode mode) {
    if (!synergy.Valid(mode) || (mode == eGameMode::PVP_EVENT && PlayedMode::Now().isSponsored)) return 0;
    bool byName = SynergyCollection::IsThisCharacterClassSpecificSynergy(synergy.m_eSynergyID);
    auto nameOf = [&](const CharacterDetails& one) { return byName ? one.m_eNames : one.m_IsActualChar; };
    std::vector<eCharacterNames> counted;
    for (const auto& mate : team) {
        if (!mate) continue;
        eCharacterNames name = nameOf(*mate);
        if (name == nameOf(robot) || std::ranges::count(counted, name)) continue;
        if (std::ranges::count(synergy.m_Requirements.m_eEnablingCharName, name)) counted.push_back(name);
    }
    return int(counted.size());
}

// Except in ring fights, the energy from attacks is multiplied by 1 + energyGain. So the percentage applies to that
// sum.
void RobotStats::Raise(float RobotStats::*stat, float percent) {
    float& value = this->*stat;
    if (stat == &RobotStats::energyGain) value = (1 + value) * (1 + percent / 100) - 1;
    else value *= std::max(0.0f, 1 + percent / 100);
    if (stat == &RobotStats::critPercent || stat == &RobotStats::blockPrevent) value = std::min(value, 1.0f);
}

void RobotStats::Raise(Stat name, float percent) {
    if (auto stat = Find(name)) Raise(stat, percent);
}

RobotStats StatsOf(const CharacterDetails& robot) { return StatsOf(robot, {}, eGameMode::NONE); }

RobotStats StatsOf(const CharacterDetails& robot, const RobotTeam& team, eGameMode mode,
                   const CharacterDetails* opponent) {
    const RobotStats gains = GainsFrom(team, robot, mode);
    RobotStats stats = Boosted(robot);
    static_cast<CharacterSynergyFactors&>(stats) = gains;
    stats.Raise(&RobotStats::rating, gains.rating);
    for (const auto& [name, stat] : ofStats) stats.Raise(stat, gains.*stat);

    stats.classBonus = BonusAgainst(opponent, robot, mode);
    const StatBoost boost = BoostOfClass(stats.classBonus);
    stats.Raise(&RobotStats::rating, (boost.health + boost.damage) / 2);
    stats.Raise(&RobotStats::health, boost.health);
    stats.Raise(&RobotStats::damage, boost.damage);
    stats.Raise(&RobotStats::critPercent, boost.critical);
    stats.Raise(&RobotStats::critDamage, boost.critical);
    stats.Raise(&RobotStats::blockPrevent, boost.block);
    stats.Raise(&RobotStats::energyGain, boost.energy);
    stats.abilityChance = 1 + boost.ability / 100;
    return stats;
}
