#pragma once
#include <string>
#include <vector>

enum class eArenaType : int;
enum class eCharacterColors : int;
enum class eCharacterNames : int;
enum class eEnhancementPlayer : int;
enum class eEnhancementType : int;
enum class eFightGender : int;
enum class eFightType : int;
enum class eGameMode : int;
enum class eGameplayAction : int;
enum class eMatchType : int;
enum class eMoveGender : int;
enum class eRarity : int;
enum class eShowType : int;

// Names of fights and requirements of map nodes, in the player's language.
struct FightNames {
    static std::string GetFightType(eFightType type);
    static std::string GetNodeRequirementGender(eFightGender gender);
    // The second overload takes the text's key, and leaves the placeholders for amount and side in the text.
    static std::string GetGameplayEnhancementTip(eEnhancementType type, float value, eEnhancementPlayer player);
    static std::string GetGameplayEnhancementTip(const std::string& key);
    static std::string GetModeName(eGameMode mode);
    static std::string GetFightTypeOnly(eFightType type);
    static std::string GetMatchFightName(eFightType type);
    static std::string GetMatchFightInfo(eFightType type);
    static std::string GetMatchTypeName(eMatchType type);
    static std::string GetMatchTypeInfo(eMatchType type, eArenaType arena);
    static std::string GetGameplayActionName(eGameplayAction action);
    // What a map node requires. `gate`: the node is a gate, which has texts of its own.
    static std::string GetNodeRequirementRarity(const std::vector<eRarity>& list, bool gate);
    static std::string GetNodeRequirementOverdrive(const std::vector<eRarity>& list, bool gate);
    static std::string GetNodeRequirementClass(const std::vector<eCharacterColors>& list, bool gate);
    static std::string GetNodeRequirementShow(const std::vector<eShowType>& list, bool gate);
    static std::string GetNodeRequirementCharacter(const std::vector<eCharacterNames>& list, bool gate,
                                                   bool matchExactCharacter);
    static std::string GetNodeRequirementGender(eMoveGender gender, bool gate);
    // If only robots of one gender may enter, the text names the gender first.
    static std::string GetFightNodeRequirementRarity(const std::vector<eRarity>& list, eFightGender gender);
    static std::string GetFightNodeRequirementOverdrive(const std::vector<eRarity>& list, eFightGender gender);
    static std::string GetFightNodeRequirementClass(const std::vector<eCharacterColors>& list, eFightGender gender);
    static std::string GetFightNodeRequirementShow(const std::vector<eShowType>& list, eFightGender gender);
    static std::string GetEnhancementPlayerTypeString(eEnhancementPlayer player);
    // A `value` below 1 gives the text for an enhancement that weakens.
    static std::string GetGameplayEnhancementTitle(eEnhancementType type, float value);
    static std::string GetGameplayEnhancementDesc(eEnhancementType type, float value, eEnhancementPlayer player);
    static std::string GetGameplayEnhancementValuePercent(float value);
};
