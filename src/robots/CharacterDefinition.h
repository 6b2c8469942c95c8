#pragma once
#include <string>
#include <vector>

#include "robots/SharedAbility.h"
#include "robots/SquadInfo.h"
#include "robots/StoreItem.h"
#include "robots/SynergyConfig.h"

enum class eCharacterColors : int;
enum class eCharacterNames : int;
enum class eMoveGender : int;
enum class ePreferredMove : int;
enum class eRarity : int;
enum class eRobotBehavior : int;
enum class eRobotSize : int;
enum class eShowType : int;

struct StatRange {
    float Min = 0, Max = 0;
    FIELDS(Min, Max)
    float At(float t) const { return Min + (Max - Min) * t; }
};

class CharacterDefinition : public StoreItem {
public:
    CharacterDefinition();

    eCharacterNames m_eNames;
    eCharacterNames m_IsActualChar;  // the base robot that variants share
    eRarity m_characterRarity{};
    eCharacterColors m_characterColors{};
    eShowType m_ShowType;
    bool m_IsMale = true;
    std::string m_name, m_nameLast;   // text keys; the last name is also the key of a voice line
    std::string m_nickName;           // text key; the text may be missing
    bool m_longName = false;          // the robot is shown by its last name
    bool m_disableCharacter = false;  // retired
    bool m_ShowTicker = true;         // other players may hear that somebody got this robot from a loot case
    int m_heightClass = 0;
    eRobotSize m_eRobotSize;
    int m_robotCategory = 2;  // the robot's build, which decides how far its attacks reach
    // The height isn't used.
    float m_capsuleHeight = 2, m_capsuleRadius = 0.5f;

    std::string GetCharacterKey() const { return CharacterKey(m_eNames, m_characterRarity); }
    std::string GetLocalizedFirstName() const;
    std::string GetLocalizedLastName() const;
    std::string GetNameDisplay() const;
    std::string NameDisplay() const { return GetNameDisplay(); }
    int GetCharacterStars() const { return GetCharacterStars(m_characterRarity); }
    static int GetCharacterStars(eRarity rarity);  // -1 for a rarity that has no stars
    bool GetCharacterGender(eMoveGender gender) const;

    std::string m_prefabName, m_blobShadowName, m_charAssetName, m_soundAssetName;
    std::string m_commonDeckKey, m_currentDeckKey;
    std::string m_iconName, m_logoName;
    static std::string GetNoneCharacterTexture() { return "None"; }
    static std::string GetDisabledCharacterTexture() { return "IconDisableChar"; }
    float GetCharacterHeight() const { return 1; }
    std::string PictureIn(eCharOutFitIDs outfit) const;  // portrait, such as "hud_k7r_0+gala"

    // Stats at the first level of the first rank, and at the last level of the last rank.
    float m_MinCharRating = 0, m_MaxCharRating = 0;
    float m_MinHealth = 0, m_MaxHealth = 0;
    float m_MinDamage = 0, m_MaxDamage = 0;
    StatRange m_CritPercentRange;   // chance, 0 to 1
    StatRange m_CritDamageRange;    // a critical hit adds DAMAGE_CRITICAL_HIT times this part of the damage
    StatRange m_BlockPreventRange;  // how well the robot's guard protects, 0 to 1
    StatRange m_HealthRegenRange;   // points per second
    StatRange m_EnergyGainRange;    // raises the energy that attacks give
    // These three numbers, from 0 to 1, change how long, strong and probable the effects of the robot's abilities are.
    float m_AbilityDuration = 0.5f;
    float m_AbilityParam = 0.5f;
    float m_AbilityProb = 0.5f;

    eRobotBehavior m_robotBehavior{};
    int m_aggressionPercentage = 50;
    ePreferredMove m_PreferredMove{};
    int m_aiType = 1;

    SharedAbility m_SignatureAbility, m_PassiveAbility;
    SharedAbility m_SharedAbility1, m_SharedAbility2, m_SharedAbility3, m_SharedAbility4, m_SharedAbility5;
    SignatureMoveAbility m_SigMoveAbility1, m_SigMoveAbility2, m_SigMoveAbility3;
    // The signature ability can grow during a fight: its strength for each step, its duration, and the number of steps.
    float m_PowerParam = 0, m_PowerDuration = 0;
    int m_PowerCountMax = 0;
    std::vector<SynergyConfig> m_SynergyList;

    FIELDS_SOME(m_eNames, m_IsActualChar, m_characterRarity, m_characterColors, m_ShowType, m_IsMale, m_name,
                m_nameLast, m_nickName, m_longName, m_disableCharacter, m_ShowTicker, m_heightClass, m_eRobotSize,
                m_robotCategory, m_capsuleHeight, m_capsuleRadius, m_prefabName, m_blobShadowName, m_charAssetName,
                m_soundAssetName, m_commonDeckKey, m_currentDeckKey, m_iconName, m_logoName, m_MinCharRating,
                m_MaxCharRating, m_MinHealth, m_MaxHealth, m_MinDamage, m_MaxDamage, m_CritPercentRange,
                m_CritDamageRange, m_BlockPreventRange, m_HealthRegenRange, m_EnergyGainRange, m_AbilityDuration,
                m_AbilityParam, m_AbilityProb, m_robotBehavior, m_aggressionPercentage, m_PreferredMove, m_aiType,
                m_SignatureAbility, m_PassiveAbility, m_SharedAbility1, m_SharedAbility2, m_SharedAbility3,
                m_SharedAbility4, m_SharedAbility5, m_SigMoveAbility1, m_SigMoveAbility2, m_SigMoveAbility3,
                m_PowerParam, m_PowerDuration, m_PowerCountMax, m_SynergyList)
};
