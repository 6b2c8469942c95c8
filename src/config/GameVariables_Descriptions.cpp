#include <algorithm>

#include "characters/CharacterDetails.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "fight/fighter/AbilityBase.h"
#include "progression/EnhancementData.h"

using A = eCharacterAbility;

namespace {

// What is told of an ability. Its texts are "k_ABILITY_" and the name, which kin may share, with "_DESC" behind it, or
// "_DURING_DESC" while the move runs that sets it off, or "_PASSIVE_DESC". Each of the three says which numbers stand
// in it, parted by a space; "@KEY" before them is a text of another name, nullptr is none.
//
// The first letter of a number is how it shows: '%' a share, '+' what a factor adds, '-' what a share leaves,
// 's' seconds, 'b' health lost, 'r' health regained. Then come the factors of its product, see Numbers::Factor().
struct Row {
    A ability;
    const char *name, *plain = nullptr, *during = nullptr, *passive = nullptr;
};

// clang-format off
constexpr Row rows[] = {
    {A::DAMAGE, "DAMAGE", "%VD sTD", "%VD", "%VD sTD"},
    {A::DAMAGE_T2T, "DAMAGE_T2T", "%VSD sTDS", nullptr, "%VSD sTD"},
    {A::DAMAGE_CHARGE, "DAMAGE_CHARGE", "%VC sTC", "%VDC", "%VCD sTCD"},
    {A::DAMAGE_SPECIAL, "DAMAGE_SPECIAL", "%VDX sTDX", "%VDX", "%VDX sTDX"},
    {A::DAMAGE_SIGNATURE, "DAMAGE_SIGNATURE", "%VDG sTDG", "%VDG", "%VDG sTDG"},
    {A::ENERGY_GAIN, "ENERGY_GAIN", "%euVE sTE", nullptr, "%VE sTEA"},
    {A::ENERGY_GAIN_TAUNT, "ENERGY_GAIN_TAUNT", ""},
    {A::ENERGY_GAIN_ALL, "ENERGY_GAIN_ALL", "%euVE sTE", nullptr, "@ENERGY_GAIN_PASSIVE_DESC %VE sTEA"},
    {A::ENERGY_BLEED, "ENERGY_BLEED", "%euVEB sTEB", "+euVE"},
    {A::ENERGY_BLEED_ALL, "CH_MERLO_ENERGY_BLEED", "@ENERGY_BLEED_DESC %euVEB sTEB"},
    {A::ENERGY_STEAL, "ENERGY_STEAL", "%euVE sTE"},
    {A::HEALTH_BLEED, "HEALTH_BLEED", "bHeuVB sTHB", "@HEALTH_BLEED_DESC bHeuVB sTHB", "bVH"},
    {A::HEALTH_REGEN, "HEALTH_REGEN", "rHeuV sTH", nullptr, "rVH"},
    {A::HEALTH_REGEN_SIGNATURE, "HEALTH_REGEN_SIG", "rVH sTH", "rHeuV sTH"},
    {A::HEALTH_STEAL, "HEALTH_STEAL", "bHeuV sTH", nullptr, "bVH"},
    {A::REDUCE_DAMAGE, "REDUCE_DAMAGE", "%V sT", "%V", "-V"},
    {A::REDUCE_CRITICAL_RATE, "REDUCE_CRITICAL_RATE", "%VR sTR", nullptr, "%V sTA"},
    {A::REDUCE_CRITICAL_DAMAGE, "REDUCE_CRITICAL_DAMAGE", "%VR sTR", nullptr, "%V sTA"},
    {A::REDUCE_CRITICAL_ALL, "REDUCE_CRITICAL_ALL", "%VR sTR", nullptr, "%V"},
    {A::REDUCE_BLOCK, "REDUCE_BLOCK", "%VS sTS", nullptr, "%V"},
    {A::CRITICAL_RATE, "CRITICAL_RATE", "%VR sTR", "%VR", "%VR"},
    {A::CRITICAL_DAMAGE, "CRITICAL_DAMAGE", "%VR sTR", "%VR", "%VR"},
    {A::CRITICAL_ALL, "CRITICAL_ALL", "%VR sTR", nullptr, "@CRITICAL_RATE_PASSIVE_DESC %VR"},
    {A::RANDOM_BUFF, "RANDOM_BUFF", "sT", nullptr, ""},
    {A::RANDOM_DEBUFF, "RANDOM_DEBUFF", "sT", nullptr, ""},
    {A::CHARGE_UNBLOCKABLE, "CHARGE_UNBLOCKABLE", "sTC", nullptr, ""},
    {A::STUN, "STUN", "sT"},
    {A::STUN_LOW_HEALTH, "STUN_HEALTH_ZERO", ""},
    {A::NO_STUN, "NO_STUN", "sT", nullptr, ""},
    {A::NO_REDUCE_DAMAGE, "NO_REDUCE_DAMAGE", "%p sT", nullptr, ""},
    {A::NO_ENERGY_BLEED, "NO_ENERGY_BLEED", "sT", nullptr, ""},
    {A::NO_HEALTH_BLEED, "NO_HEALTH_BLEED", "sT", nullptr, ""},
    {A::NO_DEBUFFS, "NO_DEBUFFS", "sT", nullptr, ""},
    {A::NO_oBUFFS, "NO_oBUFFS", "sT", nullptr, ""},
    {A::PIN_EARLY, "PIN_EARLY", "sT %t", "%t", "%t"},
    {A::PIN_EASY, "PIN_EASY", "sT"},
    {A::PIN_2_LAST_CHANCE, "PIN_2_LAST_CHANCE", "sT", nullptr, ""},
    {A::PIN_NO_LAST_CHANCE, "PIN_NO_LAST_CHANCE", "sT", "", ""},
    {A::NO_REVERSE_ALL, "NO_REVERSE_ALL", "sTO", nullptr, ""},
    {A::NO_REVERSE_CHARGE, "NO_REVERSE_CHARGE", "sTCO", "", ""},
    {A::NO_REVERSE_SPECIAL, "NO_REVERSE_SPECIAL", "sTXO", "", ""},
    {A::NO_REVERSE_SIGNATURE, "NO_REVERSE_SIGNATURE", "sTGO", "", ""},
    {A::AUTO_REVERSE_ALL, "AUTO_REVERSE", "sT"},
    {A::HOT_TAG, "HOT_TAG", "sT"},
    {A::ENERGY_STEAL_P, "ENERGY_STEAL", "%euVE sTE"},
    {A::REDUCE_DAMAGE_P, "REDUCE_DAMAGE", "%V sT", "%V"},
    {A::DAMAGE_P, "DAMAGE", "%VD sTD", "%VD"},
    {A::HEALTH_REGEN_LOW, "HEALTH_REGEN", "rHeuV sTH", nullptr, "rVH"},
    {A::CRITICAL_NEXT_ALL, "CRITICAL_NEXT_ALL", "sTN"},
    {A::CRITICAL_NEXT_CHARGE, "CRITICAL_NEXT_CHARGE", "sTN"},
    {A::CRITICAL_NEXT_SPECIAL, "CRITICAL_NEXT_SPECIAL", "sTN"},
    {A::CRITICAL_NEXT_SIGNATURE, "CRITICAL_NEXT_SIGNATURE", "sTN"},
    {A::RANDOM_DAMAGE, "RANDOM_DAMAGE", "sTD"},
    {A::RANDOM_ENERGY, "RANDOM_ENERGY", "sTE"},
    {A::RANDOM_HEALTH, "RANDOM_HEALTH", "sTH"},
    {A::RANDOM_CHARGE, "RANDOM_CHARGE", "sTC"},
    {A::RANDOM_SPECIAL, "RANDOM_SPECIAL", "sTX"},
    {A::RANDOM_SIGNATURE, "RANDOM_SIGNATURE", "sTG"},
    {A::RANDOM_NO_REVERSE, "RANDOM_NO_REVERSE", "sTO"},
    {A::RANDOM_CRITICAL_NEXT, "RANDOM_CRITICAL_NEXT", "sTN"},
    {A::DAMAGE_T2T_HIGH, "DAMAGE_T2T", "%VSD sTDS", nullptr, "%VSD sTD"},
    {A::ENERGY_BLEED_LOW, "ENERGY_BLEED", "%euVEB sTEB", "+euVE"},
    {A::ENERGY_BLEED_HIGH, "ENERGY_BLEED", "%euVEB sTEB", "+euVE"},
    {A::ENERGY_GAIN_LOW, "ENERGY_GAIN", "%euVE sTE", nullptr, "%VE sTEA"},
    {A::HEALTH_BLEED_LOW, "HEALTH_BLEED", "bHeuVB sTHB", nullptr, "bVH"},
    {A::HEALTH_BLEED_HIGH, "HEALTH_BLEED", "bHeuVB sTHB", nullptr, "bVH"},
};
// clang-format on

const Row* RowOf(A ability) {
    auto row = std::ranges::find(rows, ability, &Row::ability);
    return row == std::end(rows) ? nullptr : &*row;
}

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

    std::string Shown(std::string_view number) const {
        if (number.empty()) return {};
        float value = Factor(number[1]);
        for (char factor : number.substr(2)) value *= Factor(factor);
        return GameVariables::GetGameplayAbilityColor(ability.m_eAbilityType, Plain(number[0], value));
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

std::string Describe(const Row& row, const char* numbers, const char* kind, const Numbers& values) {
    if (!numbers) return {};
    std::vector<std::string> parts = Split(numbers, ' ');
    std::string key = std::string(row.name) + kind;
    if (parts[0].starts_with('@')) key = parts[0].substr(1), parts.erase(parts.begin());
    parts.resize(2);
    return Localize("k_ABILITY_" + key, values.Shown(parts[0]), values.Shown(parts[1]));
}

}  // namespace

std::string GameVariables::GetGameplayAbilityName(eCharacterAbility ability) {
    std::string name(NameOf(ability));
    if (name.starts_with("DECK_")) return Localize("K_ABILITY_" + name);
    const Row* row = RowOf(ability);
    return row ? Localize(std::string("k_ABILITY_") + row->name) : name;
}

std::string GameVariables::GetGameplayAbilityDesc(bool useSynergy, const CharacterDetails& details,
                                                  const AbilityBase& ability, bool triggerAtStart,
                                                  const EnhancementData* enhancement) {
    A described = ability.m_eAbility;
    // Without the team's part the three random kinds of move read as random damage.
    if (!useSynergy && described >= A::RANDOM_CHARGE && described <= A::RANDOM_SIGNATURE) described = A::RANDOM_DAMAGE;
    const Row* row = RowOf(described);
    if (!row) return {};
    bool isEndless = ability.Duration() < 0;
    if (isEndless && row->passive) return Describe(*row, row->passive, "_PASSIVE_DESC",
                                                   Numbers(useSynergy, details, ability, true, enhancement));
    Numbers numbers(useSynergy, details, ability, false, enhancement);
    return triggerAtStart ? Describe(*row, row->during, "_DURING_DESC", numbers)
                          : Describe(*row, row->plain, "_DESC", numbers);
}

std::string GameVariables::GetGameplayAbilityPassiveDesc(bool useSynergy, const CharacterDetails& details,
                                                         const AbilityBase& ability,
                                                         const EnhancementData* enhancement) {
    std::string name(NameOf(ability.m_eAbility));
    if (name.starts_with("DECK_")) return Localize("K_ABILITY_" + name + "_DESC");
    const Row* row = RowOf(ability.m_eAbility);
    if (!row) return {};
    return Describe(*row, row->passive, "_PASSIVE_DESC", Numbers(useSynergy, details, ability, true, enhancement));
}
