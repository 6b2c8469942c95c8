#pragma once
#include <string>

class AbilityBase;
class EnhancementData;
struct RobotStats;
enum class eEnhancementPlayer : int;
enum class eEnhancementType : int;
enum class eFightGender : int;
enum class eFightType : int;

// What kinds of fights are called, beside the names of GameVariables: in the player's language, and empty for a value
// that has none.
struct FightNames {
    static std::string GetFightType(eFightType type);
    static std::string GetNodeRequirementGender(eFightGender gender);  // of whoever fights there
    // What an enhancement is called, and what it does. The second form takes the text's key,
    // and leaves the places for how much and for whom.
    static std::string GetGameplayEnhancementTip(eEnhancementType type, float value, eEnhancementPlayer player);
    static std::string GetGameplayEnhancementTip(const std::string& key);
    // What an ability does, in the words that fit what sets it off.
    static std::string GetAbilityEffect(bool useSynergy, const RobotStats& stats, const AbilityBase& ability,
                                        const EnhancementData* enhancement);
};
