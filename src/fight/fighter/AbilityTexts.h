#pragma once
#include <string>

class AbilityBase;
class CharacterDetails;
class EnhancementData;
struct RobotStats;
enum class eAbilityCategoryType : int;
enum class eAbilityPowerTriggerType : int;
enum class eAbilityTriggerType : int;
enum class eCharacterAbility : int;
enum class eCharacterNames : int;
enum class eMyButton : int;

// With `useSynergy`, the numbers in these texts include the bonuses of the team and the map node.
struct AbilityTexts {
    static std::string GetGameplayAbilityName(eCharacterAbility ability);
    static std::string GetGameplayAbilityColor(eAbilityCategoryType category, const std::string& text);
    static std::string GetGameplayAbilityChance(float percent);
    static std::string GetGameplayAbilityValue(float fraction);
    static std::string GetGameplayAbilityValuePercent(float multiplier);
    static std::string GetGameplayAbilityDuration(float seconds);
    static std::string GetGameplayAbilityValueHealth(float multiplier, float value, bool bleed);
    static std::string GetGameplayAbilityTriggerName(eAbilityTriggerType trigger, bool opponent, eMyButton move);
    static float GetGameplayAbilityTriggerSynergy(const RobotStats& stats, const AbilityBase& ability);
    static float GetGameplayAbilitySpecificAbility(const RobotStats& stats, const AbilityBase& ability);
    static std::string GetGameplayAbilityTriggerDesc(bool useSynergy, const RobotStats& stats,
                                                     const AbilityBase& ability, const EnhancementData* enhancement);
    static std::string GetSignatureMoveAbilityTriggerDesc(bool useSynergy, const RobotStats& stats,
                                                          const AbilityBase& ability, eMyButton move,
                                                          bool triggerDuring, const EnhancementData* enhancement);
    static std::string GetGameplayPowerAbilityTriggerDesc(const CharacterDetails& details, const AbilityBase& ability);
    static std::string GetPowerAbilityName(eCharacterNames character);
    static std::string GetPowerAbilityTrigger(eAbilityPowerTriggerType trigger);
    static std::string GetSignatureMoveAbilityName(eMyButton move);
    static std::string GetGameplayAbilityDesc(bool useSynergy, const RobotStats& stats, const AbilityBase& ability,
                                              bool triggerAtStart, const EnhancementData* enhancement);
    static std::string GetGameplayAbilityPassiveDesc(bool useSynergy, const RobotStats& stats,
                                                     const AbilityBase& ability, const EnhancementData* enhancement);
    // The wording depends on the ability's trigger.
    static std::string GetAbilityEffect(bool useSynergy, const RobotStats& stats, const AbilityBase& ability,
                                        const EnhancementData* enhancement);
};
