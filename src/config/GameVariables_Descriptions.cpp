#include "characters/CharacterDetails.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "fight/fighter/AbilityBase.h"
#include "progression/EnhancementData.h"

using A = eCharacterAbility;

namespace {

// A number of a sentence. The first letter is how it shows: '%' a share, '+' what a factor adds, '-' what a share
// leaves, 's' seconds, 'b' health lost, 'r' health regained. Then come the factors of its product, see
// Numbers::Factor().
using Number = const char*;

struct Row {
    std::vector<A> abilities;
    const char* key;  // behind "k_ABILITY_"
    Number first = nullptr, second = nullptr;
};

const std::vector<Row> plainRows = {
    {{A::DAMAGE, A::DAMAGE_P}, "DAMAGE_DESC", "%VD", "sTD"},
    {{A::DAMAGE_T2T, A::DAMAGE_T2T_HIGH}, "DAMAGE_T2T_DESC", "%VSD", "sTDS"},
    {{A::DAMAGE_CHARGE}, "DAMAGE_CHARGE_DESC", "%VC", "sTC"},
    {{A::DAMAGE_SPECIAL}, "DAMAGE_SPECIAL_DESC", "%VDX", "sTDX"},
    {{A::DAMAGE_SIGNATURE}, "DAMAGE_SIGNATURE_DESC", "%VDG", "sTDG"},
    {{A::ENERGY_GAIN, A::ENERGY_GAIN_LOW}, "ENERGY_GAIN_DESC", "%euVE", "sTE"},
    {{A::ENERGY_GAIN_TAUNT}, "ENERGY_GAIN_TAUNT_DESC"},
    {{A::ENERGY_GAIN_ALL}, "ENERGY_GAIN_ALL_DESC", "%euVE", "sTE"},
    {{A::ENERGY_BLEED, A::ENERGY_BLEED_ALL, A::ENERGY_BLEED_LOW, A::ENERGY_BLEED_HIGH},
     "ENERGY_BLEED_DESC",
     "%euVEB",
     "sTEB"},
    {{A::ENERGY_STEAL, A::ENERGY_STEAL_P}, "ENERGY_STEAL_DESC", "%euVE", "sTE"},
    {{A::HEALTH_BLEED, A::HEALTH_BLEED_LOW, A::HEALTH_BLEED_HIGH}, "HEALTH_BLEED_DESC", "bHeuVB", "sTHB"},
    {{A::HEALTH_REGEN, A::HEALTH_REGEN_LOW}, "HEALTH_REGEN_DESC", "rHeuV", "sTH"},
    {{A::HEALTH_REGEN_SIGNATURE}, "HEALTH_REGEN_SIG_DESC", "rVH", "sTH"},
    {{A::HEALTH_STEAL}, "HEALTH_STEAL_DESC", "bHeuV", "sTH"},
    {{A::REDUCE_DAMAGE, A::REDUCE_DAMAGE_P}, "REDUCE_DAMAGE_DESC", "%V", "sT"},
    {{A::REDUCE_CRITICAL_RATE}, "REDUCE_CRITICAL_RATE_DESC", "%VR", "sTR"},
    {{A::REDUCE_CRITICAL_DAMAGE}, "REDUCE_CRITICAL_DAMAGE_DESC", "%VR", "sTR"},
    {{A::REDUCE_CRITICAL_ALL}, "REDUCE_CRITICAL_ALL_DESC", "%VR", "sTR"},
    {{A::REDUCE_BLOCK}, "REDUCE_BLOCK_DESC", "%VS", "sTS"},
    {{A::CRITICAL_RATE}, "CRITICAL_RATE_DESC", "%VR", "sTR"},
    {{A::CRITICAL_DAMAGE}, "CRITICAL_DAMAGE_DESC", "%VR", "sTR"},
    {{A::CRITICAL_ALL}, "CRITICAL_ALL_DESC", "%VR", "sTR"},
    {{A::RANDOM_BUFF}, "RANDOM_BUFF_DESC", "sT"},
    {{A::RANDOM_DEBUFF}, "RANDOM_DEBUFF_DESC", "sT"},
    {{A::CHARGE_UNBLOCKABLE}, "CHARGE_UNBLOCKABLE_DESC", "sTC"},
    {{A::STUN}, "STUN_DESC", "sT"},
    {{A::STUN_LOW_HEALTH}, "STUN_HEALTH_ZERO_DESC"},
    {{A::NO_STUN}, "NO_STUN_DESC", "sT"},
    {{A::NO_REDUCE_DAMAGE}, "NO_REDUCE_DAMAGE_DESC", "%p", "sT"},
    {{A::NO_ENERGY_BLEED}, "NO_ENERGY_BLEED_DESC", "sT"},
    {{A::NO_HEALTH_BLEED}, "NO_HEALTH_BLEED_DESC", "sT"},
    {{A::NO_DEBUFFS}, "NO_DEBUFFS_DESC", "sT"},
    {{A::NO_oBUFFS}, "NO_oBUFFS_DESC", "sT"},
    {{A::PIN_EARLY}, "PIN_EARLY_DESC", "sT", "%t"},
    {{A::PIN_EASY}, "PIN_EASY_DESC", "sT"},
    {{A::PIN_2_LAST_CHANCE}, "PIN_2_LAST_CHANCE_DESC", "sT"},
    {{A::PIN_NO_LAST_CHANCE}, "PIN_NO_LAST_CHANCE_DESC", "sT"},
    {{A::NO_REVERSE_ALL}, "NO_REVERSE_ALL_DESC", "sTO"},
    {{A::NO_REVERSE_CHARGE}, "NO_REVERSE_CHARGE_DESC", "sTCO"},
    {{A::NO_REVERSE_SPECIAL}, "NO_REVERSE_SPECIAL_DESC", "sTXO"},
    {{A::NO_REVERSE_SIGNATURE}, "NO_REVERSE_SIGNATURE_DESC", "sTGO"},
    {{A::AUTO_REVERSE_ALL}, "AUTO_REVERSE_DESC", "sT"},
    {{A::HOT_TAG}, "HOT_TAG_DESC", "sT"},
    {{A::CRITICAL_NEXT_ALL}, "CRITICAL_NEXT_ALL_DESC", "sTN"},
    {{A::CRITICAL_NEXT_CHARGE}, "CRITICAL_NEXT_CHARGE_DESC", "sTN"},
    {{A::CRITICAL_NEXT_SPECIAL}, "CRITICAL_NEXT_SPECIAL_DESC", "sTN"},
    {{A::CRITICAL_NEXT_SIGNATURE}, "CRITICAL_NEXT_SIGNATURE_DESC", "sTN"},
    {{A::RANDOM_DAMAGE}, "RANDOM_DAMAGE_DESC", "sTD"},
    {{A::RANDOM_ENERGY}, "RANDOM_ENERGY_DESC", "sTE"},
    {{A::RANDOM_HEALTH}, "RANDOM_HEALTH_DESC", "sTH"},
    {{A::RANDOM_CHARGE}, "RANDOM_CHARGE_DESC", "sTC"},
    {{A::RANDOM_SPECIAL}, "RANDOM_SPECIAL_DESC", "sTX"},
    {{A::RANDOM_SIGNATURE}, "RANDOM_SIGNATURE_DESC", "sTG"},
    {{A::RANDOM_NO_REVERSE}, "RANDOM_NO_REVERSE_DESC", "sTO"},
    {{A::RANDOM_CRITICAL_NEXT}, "RANDOM_CRITICAL_NEXT_DESC", "sTN"},
};

// While the move runs that set it off.
const std::vector<Row> duringRows = {
    {{A::DAMAGE, A::DAMAGE_P}, "DAMAGE_DURING_DESC", "%VD"},
    {{A::DAMAGE_CHARGE}, "DAMAGE_CHARGE_DURING_DESC", "%VDC"},
    {{A::DAMAGE_SPECIAL}, "DAMAGE_SPECIAL_DURING_DESC", "%VDX"},
    {{A::DAMAGE_SIGNATURE}, "DAMAGE_SIGNATURE_DURING_DESC", "%VDG"},
    {{A::ENERGY_BLEED, A::ENERGY_BLEED_LOW, A::ENERGY_BLEED_HIGH}, "ENERGY_BLEED_DURING_DESC", "+euVE"},
    {{A::HEALTH_BLEED}, "HEALTH_BLEED_DESC", "bHeuVB", "sTHB"},
    {{A::HEALTH_REGEN_SIGNATURE}, "HEALTH_REGEN_SIG_DURING_DESC", "rHeuV", "sTH"},
    {{A::REDUCE_DAMAGE, A::REDUCE_DAMAGE_P}, "REDUCE_DAMAGE_DURING_DESC", "%V"},
    {{A::CRITICAL_RATE}, "CRITICAL_RATE_DURING_DESC", "%VR"},
    {{A::CRITICAL_DAMAGE}, "CRITICAL_DAMAGE_DURING_DESC", "%VR"},
    {{A::PIN_EARLY}, "PIN_EARLY_DURING_DESC", "%t"},
    {{A::PIN_NO_LAST_CHANCE}, "PIN_NO_LAST_CHANCE_DURING_DESC"},
    {{A::NO_REVERSE_CHARGE}, "NO_REVERSE_CHARGE_DURING_DESC"},
    {{A::NO_REVERSE_SPECIAL}, "NO_REVERSE_SPECIAL_DURING_DESC"},
    {{A::NO_REVERSE_SIGNATURE}, "NO_REVERSE_SIGNATURE_DURING_DESC"},
};

const std::vector<Row> passiveRows = {
    {{A::DAMAGE}, "DAMAGE_PASSIVE_DESC", "%VD", "sTD"},
    {{A::DAMAGE_T2T, A::DAMAGE_T2T_HIGH}, "DAMAGE_T2T_PASSIVE_DESC", "%VSD", "sTD"},
    {{A::DAMAGE_CHARGE}, "DAMAGE_CHARGE_PASSIVE_DESC", "%VCD", "sTCD"},
    {{A::DAMAGE_SPECIAL}, "DAMAGE_SPECIAL_PASSIVE_DESC", "%VDX", "sTDX"},
    {{A::DAMAGE_SIGNATURE}, "DAMAGE_SIGNATURE_PASSIVE_DESC", "%VDG", "sTDG"},
    {{A::ENERGY_GAIN, A::ENERGY_GAIN_ALL, A::ENERGY_GAIN_LOW}, "ENERGY_GAIN_PASSIVE_DESC", "%VE", "sTEA"},
    {{A::HEALTH_BLEED, A::HEALTH_BLEED_LOW, A::HEALTH_BLEED_HIGH}, "HEALTH_BLEED_PASSIVE_DESC", "bVH"},
    {{A::HEALTH_REGEN, A::HEALTH_REGEN_LOW}, "HEALTH_REGEN_PASSIVE_DESC", "rVH"},
    {{A::HEALTH_STEAL}, "HEALTH_STEAL_PASSIVE_DESC", "bVH"},
    {{A::REDUCE_DAMAGE}, "REDUCE_DAMAGE_PASSIVE_DESC", "-V"},
    {{A::REDUCE_CRITICAL_RATE}, "REDUCE_CRITICAL_RATE_PASSIVE_DESC", "%V", "sTA"},
    {{A::REDUCE_CRITICAL_DAMAGE}, "REDUCE_CRITICAL_DAMAGE_PASSIVE_DESC", "%V", "sTA"},
    {{A::REDUCE_CRITICAL_ALL}, "REDUCE_CRITICAL_ALL_PASSIVE_DESC", "%V"},
    {{A::REDUCE_BLOCK}, "REDUCE_BLOCK_PASSIVE_DESC", "%V"},
    {{A::CRITICAL_RATE, A::CRITICAL_ALL}, "CRITICAL_RATE_PASSIVE_DESC", "%VR"},
    {{A::CRITICAL_DAMAGE}, "CRITICAL_DAMAGE_PASSIVE_DESC", "%VR"},
    {{A::PIN_EARLY}, "PIN_EARLY_PASSIVE_DESC", "%t"},
    {{A::RANDOM_BUFF}, "RANDOM_BUFF_PASSIVE_DESC"},
    {{A::RANDOM_DEBUFF}, "RANDOM_DEBUFF_PASSIVE_DESC"},
    {{A::CHARGE_UNBLOCKABLE}, "CHARGE_UNBLOCKABLE_PASSIVE_DESC"},
    {{A::NO_STUN}, "NO_STUN_PASSIVE_DESC"},
    {{A::NO_REDUCE_DAMAGE}, "NO_REDUCE_DAMAGE_PASSIVE_DESC"},
    {{A::NO_ENERGY_BLEED}, "NO_ENERGY_BLEED_PASSIVE_DESC"},
    {{A::NO_HEALTH_BLEED}, "NO_HEALTH_BLEED_PASSIVE_DESC"},
    {{A::NO_DEBUFFS}, "NO_DEBUFFS_PASSIVE_DESC"},
    {{A::NO_oBUFFS}, "NO_oBUFFS_PASSIVE_DESC"},
    {{A::PIN_2_LAST_CHANCE}, "PIN_2_LAST_CHANCE_PASSIVE_DESC"},
    {{A::PIN_NO_LAST_CHANCE}, "PIN_NO_LAST_CHANCE_PASSIVE_DESC"},
    {{A::NO_REVERSE_ALL}, "NO_REVERSE_ALL_PASSIVE_DESC"},
    {{A::NO_REVERSE_CHARGE}, "NO_REVERSE_CHARGE_PASSIVE_DESC"},
    {{A::NO_REVERSE_SPECIAL}, "NO_REVERSE_SPECIAL_PASSIVE_DESC"},
    {{A::NO_REVERSE_SIGNATURE}, "NO_REVERSE_SIGNATURE_PASSIVE_DESC"},
};

// The numbers of one robot's ability, with its team and the fight's place in them when useSynergy.
class Numbers {
public:
    Numbers(bool useSynergy, const CharacterDetails& robot, const AbilityBase& ability, bool passive,
            const EnhancementData* place)
        : useSynergy(useSynergy), robot(robot), ability(ability) {
        if (!useSynergy) return;
        bool buff = ability.GetIsBuff();
        trigger = GameVariables::GetGameplayAbilityTriggerSynergy(robot, ability);
        power = robot.m_AbilityPowerSynergy * (buff ? robot.m_BuffPowerSynergy : robot.m_DebuffPowerSynergy);
        lasting =
            robot.m_AbilityDurationSynergy * (buff ? robot.m_BuffDurationSynergy * robot.m_BuffProficiencySynergy
                                                   : robot.m_DebuffDurationSynergy * robot.m_DebuffProficiencySynergy);
        if (passive) lasting *= robot.m_AbilityProbabilitySynergy * robot.m_AbilityProficiencySynergy;
        if (!place) return;
        placePower = place->GetAbilityParam(ability.m_eAbility, ability.m_eAbilityType);
        placeTime = place->GetAbilityDuration(ability.m_eAbility, ability.m_eAbilityType);
    }

    std::string Shown(Number number) const {
        if (!number) return {};
        float value = Factor(number[1]);
        for (const char* factor = number + 2; *factor; ++factor) value *= Factor(*factor);
        return GameVariables::GetGameplayAbilityColor(ability.m_eAbilityType, Plain(*number, value));
    }

private:
    std::string Plain(char kind, float value) const {
        switch (kind) {
            case '+':
                return GameVariables::GetGameplayAbilityValuePercent(value);
            case '-':
                return GameVariables::GetGameplayAbilityValue(1 - value);
            case 's':
                return GameVariables::GetGameplayAbilityDuration(value);
            case 'b':
            case 'r':
                return GameVariables::GetGameplayAbilityValueHealth(robot.m_DamageClassBonus, value, kind == 'b');
            default:
                return GameVariables::GetGameplayAbilityValue(value);
        }
    }
    float Factor(char letter) const {
        switch (letter) {
            case 'V':
                return placePower * power * trigger * ability.Param1();
            case 'T':
                return placeTime * lasting * trigger * ability.Duration();
            case 'p':
                return ability.Param1();
            case 't':
                return GameVariables::Instance().AbilityVariables.ABILITY_PIN_EARLY_THRESHOLD;
            case 'e':
                return placeTime;
            case 'u':
                return lasting;
            default:
                return useSynergy ? Boost(letter) : 1;
        }
    }
    float Boost(char letter) const {
        switch (letter) {
            case 'A':
                return robot.m_AbilityDurationSynergy;
            case 'B':
                return robot.m_BleedAbilityBoostSynergy;
            case 'C':
                return robot.m_ChargeAbilityBoostSynergy;
            case 'D':
                return robot.m_DamageAbilityBoostSynergy;
            case 'E':
                return robot.m_EnergyAbilityBoostSynergy;
            case 'G':
                return robot.m_SignatureMoveAbilityBoostSynergy;
            case 'H':
                return robot.m_HealthAbilityBoostSynergy;
            case 'N':
                return robot.m_CriticalNextBoostSynergy;
            case 'O':
                return robot.m_NoReverseBoostSynergy;
            case 'R':
                return robot.m_CriticalAbilityBoostSynergy;
            case 'S':
                return robot.m_StrikeAbilityBoostSynergy;
            case 'X':
                return robot.m_SpecialMoveAbilityBoostSynergy;
            default:
                return 1;
        }
    }

    bool useSynergy;
    const CharacterDetails& robot;
    const AbilityBase& ability;
    float trigger = 1, power = 1, lasting = 1, placePower = 1, placeTime = 1;
};

std::string Describe(const std::vector<Row>& rows, A ability, const Numbers& numbers) {
    for (const Row& row : rows)
        if (std::find(row.abilities.begin(), row.abilities.end(), ability) != row.abilities.end())
            return Localize(std::string("k_ABILITY_") + row.key, numbers.Shown(row.first), numbers.Shown(row.second));
    return {};
}

}  // namespace

std::string GameVariables::GetGameplayAbilityDesc(bool useSynergy, const CharacterDetails& details,
                                                  const AbilityBase& ability, bool triggerAtStart,
                                                  const EnhancementData* enhancement) {
    A described = ability.m_eAbility;
    // Without the team's part the three random kinds of move read as random damage.
    if (!useSynergy && described >= A::RANDOM_CHARGE && described <= A::RANDOM_SIGNATURE) described = A::RANDOM_DAMAGE;
    return Describe(triggerAtStart ? duringRows : plainRows, described,
                    Numbers(useSynergy, details, ability, false, enhancement));
}

std::string GameVariables::GetGameplayAbilityPassiveDesc(bool useSynergy, const CharacterDetails& details,
                                                         const AbilityBase& ability,
                                                         const EnhancementData* enhancement) {
    std::string name(NameOf(ability.m_eAbility));
    if (name.starts_with("DECK_")) return Localize("K_ABILITY_" + name + "_DESC");
    return Describe(passiveRows, ability.m_eAbility, Numbers(useSynergy, details, ability, true, enhancement));
}
