#pragma once
#include <string>
#include <vector>

enum class eCharStatTypeID : int;
enum class eCharacterColors : int;
enum class eCharacterNames : int;
enum class eMoveGender : int;
enum class eRarity : int;
enum class eShowType : int;
enum class eSynergyID : int;

struct RobotTexts {
    static std::string GetRarityName(eRarity rarity);
    static std::string GetRarityNameMultiple(const std::vector<eRarity>& list);
    static std::string GetClassName(eCharacterColors color);
    static std::string GetClassNameMutiple(const std::vector<eCharacterColors>& list);
    static std::string GetShowTypeName(eShowType type);
    static std::string GetShowTypeMutiple(const std::vector<eShowType>& list);
    static std::string GetGenderName(eMoveGender gender);
    static std::string GetCharacterName(eCharacterNames name);
    static std::string GetCharacterNameWithClass(eCharacterNames name, bool matchExactCharacter);
    static std::string GetClassNameByCharacter(eCharacterNames name);
    static std::string GetCharacterNameWithClassMultiple(const std::vector<eCharacterNames>& list,
                                                         bool matchExactCharacter);
    static std::string GetSynergyName(eSynergyID id);
    static std::string GetSynergyDesc(eCharStatTypeID stat);
    static std::string GetSynergyDescShort(eCharStatTypeID stat);
};
