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

// What fights are called, and what a place of the map asks for: in the player's language, and empty for a value that
// has no name.
struct FightNames {
    static std::string GetFightType(eFightType type);
    static std::string GetNodeRequirementGender(eFightGender gender);  // of whoever fights there
    // What an enhancement is called, and what it does. The second form takes the text's key,
    // and leaves the places for how much and for whom.
    static std::string GetGameplayEnhancementTip(eEnhancementType type, float value, eEnhancementPlayer player);
    static std::string GetGameplayEnhancementTip(const std::string& key);
    static std::string GetModeName(eGameMode mode);
    static std::string GetFightTypeOnly(eFightType type);
    static std::string GetMatchFightName(eFightType type);
    static std::string GetMatchFightInfo(eFightType type);
    static std::string GetMatchTypeName(eMatchType type);
    static std::string GetMatchTypeInfo(eMatchType type, eArenaType arena);
    static std::string GetGameplayActionName(eGameplayAction action);
    // --- what a place of the map asks for; gates say it in other words
    static std::string GetNodeRequirementRarity(const std::vector<eRarity>& list, bool gate);
    static std::string GetNodeRequirementOverdrive(const std::vector<eRarity>& list, bool gate);
    static std::string GetNodeRequirementClass(const std::vector<eCharacterColors>& list, bool gate);
    static std::string GetNodeRequirementShow(const std::vector<eShowType>& list, bool gate);
    static std::string GetNodeRequirementCharacter(const std::vector<eCharacterNames>& list, bool gate,
                                                   bool matchExactCharacter);
    static std::string GetNodeRequirementGender(eMoveGender gender, bool gate);
    // Of a fight for one gender, which is named first.
    static std::string GetFightNodeRequirementRarity(const std::vector<eRarity>& list, eFightGender gender);
    static std::string GetFightNodeRequirementOverdrive(const std::vector<eRarity>& list, eFightGender gender);
    static std::string GetFightNodeRequirementClass(const std::vector<eCharacterColors>& list, eFightGender gender);
    static std::string GetFightNodeRequirementShow(const std::vector<eShowType>& list, eFightGender gender);
    // --- the enhancements of a fight; below 1 the value weakens
    static std::string GetEnhancementPlayerTypeString(eEnhancementPlayer player);
    static std::string GetGameplayEnhancementTitle(eEnhancementType type, float value);
    static std::string GetGameplayEnhancementDesc(eEnhancementType type, float value, eEnhancementPlayer player);
    static std::string GetGameplayEnhancementValuePercent(float value);
};
