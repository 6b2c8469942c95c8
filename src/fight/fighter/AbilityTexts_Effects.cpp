#include <algorithm>
#include <unordered_map>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/AbilityTypes.h"
#include "engine/base/Text.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AbilityKinds.h"
#include "fight/fighter/AbilityTexts.h"
#include "fight/fighter/EnhancementData.h"
#include "robots/CharacterFactors.h"
#include "robots/RobotStats.h"

using A = eCharacterAbility;

namespace {

// How an ability is described. Its text keys are "k_ABILITY_", the name and an ending: "_DESC" in general,
// "_DURING_DESC" for an ability that lasts as long as the move that triggers it, and "_PASSIVE_DESC" for a passive one.
// Similar abilities may share a name.
// `plain`, `during` and `passive` list the numbers in these texts. Null: the text doesn't exist. "@KEY" before the
// numbers means a text with another key.
// A number is written as a form and some factors, which are multiplied (see Numbers::Factor). The forms are: "share"
// and "more", a percentage; "rest", 100 % minus that percentage; "left", the percentage of its own value that the
// opponent keeps; "seconds"; "lost" and "regained", points of health.
struct Row {
    A ability;
    const char *name, *plain = nullptr, *during = nullptr, *passive = nullptr;
    const char* endless = passive;  // instead of `plain` and `during`, if the ability lasts until it is stopped
};

// clang-format off
constexpr Row rows[] = {
    {A::DAMAGE, "DAMAGE", "share: power damage, seconds: time damage", "share: power damage", "share: power damage, seconds: time damage"},
    {A::DAMAGE_T2T, "DAMAGE_T2T", "share: power strike damage, seconds: time damage strike", nullptr, "share: power strike damage, seconds: time damage"},
    {A::DAMAGE_CHARGE, "DAMAGE_CHARGE", "share: power charge, seconds: time charge", "share: power damage charge", "share: power charge damage, seconds: time charge damage"},
    {A::DAMAGE_SPECIAL, "DAMAGE_SPECIAL", "share: power damage special, seconds: time damage special", "share: power damage special", "share: power damage special, seconds: time damage special"},
    {A::DAMAGE_SIGNATURE, "DAMAGE_SIGNATURE", "share: power damage signature, seconds: time damage signature", "share: power damage signature", "share: power damage signature, seconds: time damage signature"},
    {A::ENERGY_GAIN, "ENERGY_GAIN", "share: place lasting power energy, seconds: time energy", nullptr, "share: power energy, seconds: time energy duration"},
    {A::ENERGY_GAIN_TAUNT, "ENERGY_GAIN_TAUNT", ""},
    {A::ENERGY_GAIN_ALL, "ENERGY_GAIN_ALL", "share: place lasting power energy, seconds: time energy", nullptr, "@ENERGY_GAIN_PASSIVE_DESC, share: power energy, seconds: time energy duration"},
    {A::ENERGY_BLEED, "ENERGY_BLEED", "share: place lasting power energy bleed, seconds: time energy bleed", "more: place lasting power energy", nullptr, "share: power energy bleed"},
    {A::ENERGY_BLEED_ALL, "CH_MERLO_ENERGY_BLEED", "@ENERGY_BLEED_DESC, share: place lasting power energy bleed, seconds: time energy bleed", nullptr, nullptr, "@ENERGY_BLEED_PASSIVE_DESC, share: power energy bleed"},
    {A::ENERGY_STEAL, "ENERGY_STEAL", "share: place lasting power energy, seconds: time energy", nullptr, nullptr, "share: power energy"},
    {A::HEALTH_BLEED, "HEALTH_BLEED", "lost: health place lasting power bleed, seconds: time health bleed", "@HEALTH_BLEED_DESC, lost: health place lasting power bleed, seconds: time health bleed", "lost: power health"},
    {A::HEALTH_REGEN, "HEALTH_REGEN", "regained: health place lasting power, seconds: time health", nullptr, "regained: power health"},
    {A::HEALTH_REGEN_SIGNATURE, "HEALTH_REGEN_SIG", "regained: power health, seconds: time health", "regained: health place lasting power, seconds: time health"},
    {A::HEALTH_STEAL, "HEALTH_STEAL", "lost: health place lasting power, seconds: time health", nullptr, "lost: power health"},
    {A::REDUCE_DAMAGE, "REDUCE_DAMAGE", "share: power, seconds: time", "share: power", "rest: power"},
    {A::REDUCE_CRITICAL_RATE, "REDUCE_CRITICAL_RATE", "share: power critical, seconds: time critical", nullptr, "share: power, seconds: time duration"},
    {A::REDUCE_CRITICAL_DAMAGE, "REDUCE_CRITICAL_DAMAGE", "share: power critical, seconds: time critical", nullptr, "share: power, seconds: time duration"},
    {A::REDUCE_CRITICAL_ALL, "REDUCE_CRITICAL_ALL", "left: stronger critical, seconds: time critical", nullptr, "left: stronger"},
    {A::REDUCE_BLOCK, "REDUCE_BLOCK", "left: stronger strike, seconds: time strike", nullptr, "left: stronger"},
    {A::CRITICAL_RATE, "CRITICAL_RATE", "share: power critical, seconds: time critical", "share: power critical", "share: power critical"},
    {A::CRITICAL_DAMAGE, "CRITICAL_DAMAGE", "share: power critical, seconds: time critical", "share: power critical", "share: power critical"},
    {A::CRITICAL_ALL, "CRITICAL_ALL", "share: power critical, seconds: time critical", nullptr, "@CRITICAL_RATE_PASSIVE_DESC, share: power critical"},
    {A::RANDOM_BUFF, "RANDOM_BUFF", "seconds: time", nullptr, ""},
    {A::RANDOM_DEBUFF, "RANDOM_DEBUFF", "seconds: time", nullptr, ""},
    {A::CHARGE_UNBLOCKABLE, "CHARGE_UNBLOCKABLE", "seconds: time charge", nullptr, ""},
    {A::STUN, "STUN", "seconds: time"},
    {A::STUN_LOW_HEALTH, "STUN_HEALTH_ZERO", ""},
    {A::NO_STUN, "NO_STUN", "seconds: time", nullptr, ""},
    {A::NO_REDUCE_DAMAGE, "NO_REDUCE_DAMAGE", "share: strength, seconds: time", nullptr, ""},
    {A::NO_ENERGY_BLEED, "NO_ENERGY_BLEED", "seconds: time", nullptr, ""},
    {A::NO_HEALTH_BLEED, "NO_HEALTH_BLEED", "seconds: time", nullptr, ""},
    {A::NO_DEBUFFS, "NO_DEBUFFS", "seconds: time", nullptr, ""},
    {A::NO_oBUFFS, "NO_oBUFFS", "seconds: time", nullptr, ""},
    {A::PIN_EARLY, "PIN_EARLY", "seconds: time, share: pin", "share: pin", "share: pin"},
    {A::PIN_EASY, "PIN_EASY", "seconds: time"},
    {A::PIN_2_LAST_CHANCE, "PIN_2_LAST_CHANCE", "seconds: time", nullptr, ""},
    {A::PIN_NO_LAST_CHANCE, "PIN_NO_LAST_CHANCE", "seconds: time", "", ""},
    {A::NO_REVERSE_ALL, "NO_REVERSE_ALL", "seconds: time reverse", nullptr, ""},
    {A::NO_REVERSE_CHARGE, "NO_REVERSE_CHARGE", "seconds: time charge reverse", "", ""},
    {A::NO_REVERSE_SPECIAL, "NO_REVERSE_SPECIAL", "seconds: time special reverse", "", ""},
    {A::NO_REVERSE_SIGNATURE, "NO_REVERSE_SIGNATURE", "seconds: time signature reverse", "", ""},
    {A::AUTO_REVERSE_ALL, "AUTO_REVERSE", "seconds: time"},
    {A::HOT_TAG, "HOT_TAG", "seconds: time"},
    {A::ENERGY_STEAL_P, "ENERGY_STEAL", "share: place lasting power energy, seconds: time energy", nullptr, nullptr, "share: power energy"},
    {A::REDUCE_DAMAGE_P, "REDUCE_DAMAGE", "share: power, seconds: time", "share: power"},
    {A::DAMAGE_P, "DAMAGE", "share: power damage, seconds: time damage", "share: power damage"},
    {A::HEALTH_REGEN_LOW, "HEALTH_REGEN", "regained: health place lasting power, seconds: time health", nullptr, "regained: power health"},
    {A::CRITICAL_NEXT_ALL, "CRITICAL_NEXT_ALL", "seconds: time next"},
    {A::CRITICAL_NEXT_CHARGE, "CRITICAL_NEXT_CHARGE", "seconds: time next"},
    {A::CRITICAL_NEXT_SPECIAL, "CRITICAL_NEXT_SPECIAL", "seconds: time next"},
    {A::CRITICAL_NEXT_SIGNATURE, "CRITICAL_NEXT_SIGNATURE", "seconds: time next"},
    {A::RANDOM_DAMAGE, "RANDOM_DAMAGE", "seconds: time damage"},
    {A::RANDOM_ENERGY, "RANDOM_ENERGY", "seconds: time energy"},
    {A::RANDOM_HEALTH, "RANDOM_HEALTH", "seconds: time health"},
    {A::RANDOM_CHARGE, "RANDOM_CHARGE", "seconds: time charge"},
    {A::RANDOM_SPECIAL, "RANDOM_SPECIAL", "seconds: time special"},
    {A::RANDOM_SIGNATURE, "RANDOM_SIGNATURE", "seconds: time signature"},
    {A::RANDOM_NO_REVERSE, "RANDOM_NO_REVERSE", "seconds: time reverse"},
    {A::RANDOM_CRITICAL_NEXT, "RANDOM_CRITICAL_NEXT", "seconds: time next"},
    {A::DAMAGE_T2T_HIGH, "DAMAGE_T2T", "share: power strike damage, seconds: time damage strike", nullptr, "share: power strike damage, seconds: time damage"},
    {A::ENERGY_BLEED_LOW, "ENERGY_BLEED", "share: place lasting power energy bleed, seconds: time energy bleed", "more: place lasting power energy", nullptr, "share: power energy bleed"},
    {A::ENERGY_BLEED_HIGH, "ENERGY_BLEED", "share: place lasting power energy bleed, seconds: time energy bleed", "more: place lasting power energy", nullptr, "share: power energy bleed"},
    {A::ENERGY_GAIN_LOW, "ENERGY_GAIN", "share: place lasting power energy, seconds: time energy", nullptr, "share: power energy, seconds: time energy duration"},
    {A::HEALTH_BLEED_LOW, "HEALTH_BLEED", "lost: health place lasting power bleed, seconds: time health bleed", nullptr, "lost: power health"},
    {A::HEALTH_BLEED_HIGH, "HEALTH_BLEED", "lost: health place lasting power bleed, seconds: time health bleed", nullptr, "lost: power health"},
};
// clang-format on

const Row* RowOf(A ability) {
    auto row = std::ranges::find(rows, ability, &Row::ability);
    return row == std::end(rows) ? nullptr : &*row;
}

class Numbers {
public:
    Numbers(bool useSynergy, const RobotStats& robot, const AbilityBase& ability, bool passive,
            const EnhancementData* place)
        : useSynergy(useSynergy), robot(robot), ability(ability) {
        if (!useSynergy) return;
        bool buff = ability.GetIsBuff();
        trigger = AbilityTexts::GetGameplayAbilityTriggerSynergy(robot, ability);
        power = robot.m_AbilityPowerSynergy * (buff ? robot.m_BuffPowerSynergy : robot.m_DebuffPowerSynergy);
        lasting =
            robot.m_AbilityDurationSynergy * (buff ? robot.m_BuffDurationSynergy * robot.m_BuffProficiencySynergy
                                                   : robot.m_DebuffDurationSynergy * robot.m_DebuffProficiencySynergy);
        if (passive) lasting *= robot.m_AbilityProbabilitySynergy * robot.m_AbilityProficiencySynergy;
        if (!place) return;
        placePower = place->GetAbilityParam(ability.m_eAbilityType);
        placeTime = place->GetAbilityDuration(ability.m_eAbilityType);
    }

    // `number`: for example "share: power damage".
    std::string Shown(std::string_view number) const {
        if (number.empty()) return {};
        std::size_t colon = number.find(':');
        float value = 1;
        for (const std::string& factor : Split(number.substr(colon + 2), ' ')) value *= Factor(factor);
        return AbilityTexts::GetGameplayAbilityColor(ability.m_eAbilityType, Plain(number.substr(0, colon), value));
    }

private:
    std::string Plain(std::string_view form, float value) const {
        if (form == "more") return AbilityTexts::GetGameplayAbilityValuePercent(1 + value);
        if (form == "rest") return AbilityTexts::GetGameplayAbilityValue(1 - value);
        if (form == "left") {
            const AbilityKind& kind = AbilityKind::Of(ability.m_eAbilityType);
            return AbilityTexts::GetGameplayAbilityValue(kind.Strengthen(ability.Param1(), value));
        }
        if (form == "seconds") return AbilityTexts::GetGameplayAbilityDuration(value);
        if (form == "lost" || form == "regained")
            return AbilityTexts::GetGameplayAbilityValueHealth(robot.damage, value, form == "lost");
        return AbilityTexts::GetGameplayAbilityValue(value);
    }
    float Factor(const std::string& word) const {
        if (word == "stronger") return placePower * power * trigger;
        if (word == "power") return Factor("stronger") * ability.Param1();
        if (word == "time") return placeTime * lasting * trigger * ability.Duration();
        if (word == "strength") return ability.Param1();  // without the bonuses in "stronger"
        if (word == "pin") return GameVariables::Instance().AbilityVariables.ABILITY_PIN_EARLY_THRESHOLD;
        if (word == "place") return placeTime;
        if (word == "lasting") return lasting;
        return useSynergy ? robot.*TeamFactors().at(word) : 1;
    }
    // The team's bonuses, by the words that `rows` uses for them.
    static const std::unordered_map<std::string, float CharacterSynergyFactors::*>& TeamFactors() {
        using Team = CharacterSynergyFactors;
        static const std::unordered_map<std::string, float Team::*> factors = {
            {"duration", &Team::m_AbilityDurationSynergy},  {"bleed", &Team::m_BleedAbilityBoostSynergy},
            {"charge", &Team::m_ChargeAbilityBoostSynergy}, {"damage", &Team::m_DamageAbilityBoostSynergy},
            {"energy", &Team::m_EnergyAbilityBoostSynergy}, {"signature", &Team::m_SignatureMoveAbilityBoostSynergy},
            {"health", &Team::m_HealthAbilityBoostSynergy}, {"next", &Team::m_CriticalNextBoostSynergy},
            {"reverse", &Team::m_NoReverseBoostSynergy},    {"critical", &Team::m_CriticalAbilityBoostSynergy},
            {"strike", &Team::m_StrikeAbilityBoostSynergy}, {"special", &Team::m_SpecialMoveAbilityBoostSynergy},
        };
        return factors;
    }

    bool useSynergy;
    const RobotStats& robot;
    const AbilityBase& ability;
    float trigger = 1, power = 1, lasting = 1, placePower = 1, placeTime = 1;
};

std::string Describe(const Row& row, const char* numbers, const char* kind, const Numbers& values) {
    if (!numbers) return {};
    std::vector<std::string> parts = Split(numbers, ", ");
    std::string key = std::string(row.name) + kind;
    if (parts[0].starts_with('@')) key = parts[0].substr(1), parts.erase(parts.begin());
    parts.resize(2);
    return Localize("k_ABILITY_" + key, values.Shown(parts[0]), values.Shown(parts[1]));
}

}  // namespace

std::string AbilityTexts::GetGameplayAbilityName(eCharacterAbility ability) {
    std::string name(NameOf(ability));
    if (name.starts_with("DECK_")) return Localize("K_ABILITY_" + name);
    const Row* row = RowOf(ability);
    return row ? Localize(std::string("k_ABILITY_") + row->name) : name;
}

std::string AbilityTexts::GetGameplayAbilityDesc(bool useSynergy, const RobotStats& stats, const AbilityBase& ability,
                                                 bool triggerAtStart, const EnhancementData* enhancement) {
    A described = ability.m_eAbility;
    // Without bonuses, random charge, special and signature abilities are described as random damage.
    if (!useSynergy && described >= A::RANDOM_CHARGE && described <= A::RANDOM_SIGNATURE) described = A::RANDOM_DAMAGE;
    const Row* row = RowOf(described);
    if (!row) return {};
    bool isEndless = ability.Duration() < 0;
    if (isEndless && row->endless)
        return Describe(*row, row->endless, "_PASSIVE_DESC", Numbers(useSynergy, stats, ability, true, enhancement));
    Numbers numbers(useSynergy, stats, ability, false, enhancement);
    return triggerAtStart ? Describe(*row, row->during, "_DURING_DESC", numbers)
                          : Describe(*row, row->plain, "_DESC", numbers);
}

std::string AbilityTexts::GetGameplayAbilityPassiveDesc(bool useSynergy, const RobotStats& stats,
                                                        const AbilityBase& ability,
                                                        const EnhancementData* enhancement) {
    std::string name(NameOf(ability.m_eAbility));
    if (name.starts_with("DECK_")) return Localize("K_ABILITY_" + name + "_DESC");
    const Row* row = RowOf(ability.m_eAbility);
    if (!row) return {};
    return Describe(*row, row->passive, "_PASSIVE_DESC", Numbers(useSynergy, stats, ability, true, enhancement));
}
