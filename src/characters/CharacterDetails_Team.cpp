#include "app/GameTypes.h"
#include "characters/CharacterDetails.h"
#include "characters/CharacterTypes.h"
#include "characters/SynergyCollection.h"
#include "characters/SynergyTypes.h"
#include "characters/WholeRating.h"
#include "config/GameVariables.h"
#include "progression/MapPosition.h"

namespace {

float TeamWeight(eRarity rarity) {
    const TEAM_CONSTANTS& team = GameVariables::Instance().TeamConstants;
    switch (rarity) {
        case eRarity::STAR_1:
            return team.m_Wt_TeamRating_Star1;
        case eRarity::STAR_2:
            return team.m_Wt_TeamRating_Star2;
        case eRarity::STAR_3:
            return team.m_Wt_TeamRating_Star3;
        case eRarity::STAR_4:
            return team.m_Wt_TeamRating_Star4;
        case eRarity::STAR_5:
            return team.m_Wt_TeamRating_Star5;
        case eRarity::STAR_6:
            return team.m_Wt_TeamRating_Star6;
        case eRarity::HERO:
            return team.m_Wt_TeamRating_Hero;
        case eRarity::RISING_STAR:
            return team.m_Wt_TeamRating_Rising;
        default:
            return 0;
    }
}

float OpponentTeamWeight(eRarity rarity) {
    const TEAM_CONSTANTS& team = GameVariables::Instance().TeamConstants;
    switch (rarity) {
        case eRarity::STAR_1:
            return team.m_Wt_TeamRating_Star1_opp;
        case eRarity::STAR_2:
            return team.m_Wt_TeamRating_Star2_opp;
        case eRarity::STAR_3:
            return team.m_Wt_TeamRating_Star3_opp;
        case eRarity::STAR_4:
            return team.m_Wt_TeamRating_Star4_opp;
        case eRarity::STAR_5:
            return team.m_Wt_TeamRating_Star5_opp;
        case eRarity::STAR_6:
            return team.m_Wt_TeamRating_Star6_opp;
        case eRarity::HERO:
            return team.m_Wt_TeamRating_Hero_opp;
        case eRarity::RISING_STAR:
            return team.m_Wt_TeamRating_Rising_opp;
        default:
            return 0;
    }
}

}  // namespace

int CharacterDetails::checkClassBonus(eCharacterColors player, eCharacterColors opponent) {
    auto isClass = [](eCharacterColors color) {
        return color >= eCharacterColors::ZADUZOD && color <= eCharacterColors::UNDERGROUND;
    };
    if (!isClass(player) || !isClass(opponent)) return 0;
    int ahead = (Number(opponent) - Number(player) + 6) % 6;
    return ahead == 1 ? 1 : ahead == 5 ? -1 : 0;
}

void CharacterDetails::ResetClassBonus() {
    m_ClassBonus = 0;
    ApplyClassBonus();
}

void CharacterDetails::SetClassBonusAgainst(const CharacterDetails& opponent) {
    m_ClassBonus = checkClassBonus(m_characterColors, opponent.m_characterColors);
    ApplyClassBonus();
}

// In versus no class is ahead of another, on either side.
static bool DoClassesCount() { return MapPosition::Mode() != eGameMode::PVP_EVENT; }

void CharacterDetails::CalculatePlayerClassBonusStat_1v1(const Team& team, const Ptr<CharacterDetails>& opponent) {
    for (const auto& robot : team) {
        if (!robot) continue;
        robot->ResetClassBonus();
        if (opponent && DoClassesCount()) robot->SetClassBonusAgainst(*opponent);
    }
}

void CharacterDetails::CalculateOpponentClassBonusStat_1v1(const Ptr<CharacterDetails>& opponent,
                                                           const Ptr<CharacterDetails>& player) {
    if (!opponent) return;
    opponent->ResetClassBonus();
    if (player && DoClassesCount()) opponent->SetClassBonusAgainst(*player);
}

float CharacterDetails::GetTeamRating(const Team& team) {
    float sum = 0;
    for (const auto& robot : team)
        if (robot) sum += float(WholeRating(TeamWeight(robot->m_characterRarity) * robot->m_CharRatingSynergy));
    return sum;
}

float CharacterDetails::GetTeamRatingOpponent(const Team& team) {
    float sum = 0;
    for (const auto& robot : team)
        if (robot) sum += OpponentTeamWeight(robot->m_characterRarity) * robot->m_CharRating;
    return sum;
}

float CharacterDetails::getRarityLerpSynergyValue(eRarity rarity) {
    constexpr float values[] = {0, 0, 0.5f, 0.7f, 0.3f, 1, 1, 0.4f};
    int index = Number(rarity);
    return index >= 0 && index < int(std::size(values)) ? values[index] : 1;
}

void CharacterDetails::UpdateMySynergies(const Team& team, eGameMode mode) {
    for (SynergyConfig& synergy : m_SynergyList) {
        synergy.m_ActiveCount = 0;
        if (!synergy.Valid(mode) || (mode == eGameMode::PVP_EVENT && MapPosition::Current().isSponsored)) continue;
        bool byName = SynergyCollection::IsThisCharacterClassSpecificSynergy(synergy.m_eSynergyID);
        auto nameOf = [&](const CharacterDetails& robot) { return byName ? robot.m_eNames : robot.m_IsActualChar; };
        std::vector<eCharacterNames> counted;
        for (const auto& mate : team) {
            if (!mate || mate.Get() == this) continue;
            eCharacterNames name = nameOf(*mate);
            if (name == nameOf(*this) || std::ranges::count(counted, name)) continue;
            if (std::ranges::count(synergy.m_Requirements.m_eEnablingCharName, name)) counted.push_back(name);
        }
        synergy.m_ActiveCount = int(counted.size());
    }
}

void CharacterDetails::ComputeTotalStatsFromSynergies(const Team& team) {
    ComputeTotalStatsFromSynergies(team, MapPosition::Mode());
}

void CharacterDetails::ComputeTotalStatsFromSynergies(const Team& team, eGameMode mode) {
    for (const auto& robot : team) {
        if (!robot) continue;
        robot->synergyPercents_ = {};
        static_cast<CharacterSynergyFactors&>(*robot) = {};
        robot->UpdateMySynergies(team, mode);
    }
    for (const auto& giver : team) {
        if (!giver) continue;
        for (const SynergyConfig& synergy : giver->m_SynergyList)
            for (const auto& receiver : team)
                if (receiver && synergy.m_ActiveCount > 0 && synergy.Valid(*receiver)) receiver->AddSynergy(synergy);
    }
    for (const auto& robot : team) {
        if (!robot) continue;
        robot->ApplySynergies();
        robot->ApplyClassBonus();
        robot->AdjustAbilitiesForSynergy();
    }
}

void CharacterDetails::AddSynergy(const SynergyConfig& synergy) {
    using Stat = eCharStatTypeID;
    static constexpr std::pair<Stat, float StatPercents::*> statPercents[] = {
        {Stat::Health, &StatPercents::health},
        {Stat::Damage, &StatPercents::damage},
        {Stat::CriticalRate, &StatPercents::critPercent},
        {Stat::CriticalDamage, &StatPercents::critDamage},
        {Stat::Block, &StatPercents::block},
        {Stat::EnergyGain, &StatPercents::energy},
        {Stat::HealthRegen, &StatPercents::regen}};
    static constexpr std::pair<Stat, float CharacterSynergyFactors::*> abilityFactors[] = {
        {Stat::AbilityDuration, &CharacterSynergyFactors::m_AbilityDurationSynergy},
        {Stat::AbilityProbability, &CharacterSynergyFactors::m_AbilityProbabilitySynergy},
        {Stat::AbilityPower, &CharacterSynergyFactors::m_AbilityPowerSynergy},
        {Stat::AbilityProficiency, &CharacterSynergyFactors::m_AbilityProficiencySynergy},
        {Stat::BuffDuration, &CharacterSynergyFactors::m_BuffDurationSynergy},
        {Stat::BuffProbability, &CharacterSynergyFactors::m_BuffProbabilitySynergy},
        {Stat::BuffPower, &CharacterSynergyFactors::m_BuffPowerSynergy},
        {Stat::BuffProficiency, &CharacterSynergyFactors::m_BuffProficiencySynergy},
        {Stat::DebuffDuration, &CharacterSynergyFactors::m_DebuffDurationSynergy},
        {Stat::DebuffProbability, &CharacterSynergyFactors::m_DebuffProbabilitySynergy},
        {Stat::DebuffPower, &CharacterSynergyFactors::m_DebuffPowerSynergy},
        {Stat::DebuffProficiency, &CharacterSynergyFactors::m_DebuffProficiencySynergy},
        {Stat::HealthAbilityBoost, &CharacterSynergyFactors::m_HealthAbilityBoostSynergy},
        {Stat::EnergyAbilityBoost, &CharacterSynergyFactors::m_EnergyAbilityBoostSynergy},
        {Stat::CriticalAbilityBoost, &CharacterSynergyFactors::m_CriticalAbilityBoostSynergy},
        {Stat::DamageAbilityBoost, &CharacterSynergyFactors::m_DamageAbilityBoostSynergy},
        {Stat::StrikeAbilityBoost, &CharacterSynergyFactors::m_StrikeAbilityBoostSynergy},
        {Stat::ChargeAbilityBoost, &CharacterSynergyFactors::m_ChargeAbilityBoostSynergy},
        {Stat::SpecialMoveAbilityBoost, &CharacterSynergyFactors::m_SpecialMoveAbilityBoostSynergy},
        {Stat::SignatureMoveAbilityBoost, &CharacterSynergyFactors::m_SignatureMoveAbilityBoostSynergy},
        {Stat::BleedAbilityBoost, &CharacterSynergyFactors::m_BleedAbilityBoostSynergy},
        {Stat::NoReverseBoost, &CharacterSynergyFactors::m_NoReverseBoostSynergy},
        {Stat::CriticalNextBoost, &CharacterSynergyFactors::m_CriticalNextBoostSynergy},
        {Stat::RandomAbilityBoost, &CharacterSynergyFactors::m_RandomAbilityBoostSynergy},
        {Stat::HeavyAttackBasedAbilityBoost, &CharacterSynergyFactors::m_HeavyAttackBasedAbilityBoostSynergy},
        {Stat::LightAttackBasedAbilityBoost, &CharacterSynergyFactors::m_LightAttackBasedAbilityBoostSynergy},
        {Stat::CrossAttackBasedAbilityBoost, &CharacterSynergyFactors::m_CrossAttackBasedAbilityBoostSynergy},
        {Stat::JabAttackBasedAbilityBoost, &CharacterSynergyFactors::m_JabAttackBasedAbilityBoostSynergy},
        {Stat::ReduceOppStatAbilityBoost, &CharacterSynergyFactors::m_ReduceOppStatAbilityBoostSynergy}};

    const SynergyData& data = *synergy.m_SynergyData;
    float t = getRarityLerpSynergyValue(m_characterRarity), count = float(synergy.m_ActiveCount);
    float percent = StatRange{data.m_fStatBoost, data.m_fStatBoostMax}.At(t) * count;
    synergyPercents_.rating += StatRange{data.m_fRatingBoost, data.m_fRatingBoostMax}.At(t) * count;

    for (const auto& [stat, value] : statPercents)
        if (stat == data.m_eStatType) synergyPercents_.*value += percent;
    for (const auto& [stat, factor] : abilityFactors)
        if (stat == data.m_eStatType) this->*factor += percent / 100;
    if (data.m_eStatType == eCharStatTypeID::AIBlockReduce) m_AIBlockReduceSynergy += percent / 100;
    if (data.m_eStatType == eCharStatTypeID::AIDifficultyReduce) m_AIDifficultyReduceSynergy += percent / 100;
}

bool CharacterDefinition::GetCharacterGender(eMoveGender gender) const {
    return m_IsMale == (gender != eMoveGender::FEMALE_ONLY);
}
