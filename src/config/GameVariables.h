#pragma once
#include <array>
#include <cstdint>

#include "config/AbilityBalancing.h"
#include "config/AccountBalancing.h"
#include "config/FightBalancing.h"
#include "config/ProgressBalancing.h"
#include "config/VersusBalancing.h"
#include "engine/base/Ptr.h"

class AbilityBase;
class CharacterDetails;
class Contender;
struct RobotStats;
class EnhancementData;
class ItemInfo;
enum class CharacterState : int;
enum class eAbilityCategoryType : int;
enum class eAbilityPowerTriggerType : int;
enum class eCharacterColors : int;
enum class eCharStatTypeID : int;
enum class eCharacterNames : int;
enum class eEnhancementPlayer : int;
enum class eEnhancementType : int;
enum class eFightGender : int;
enum class eFightType : int;
enum class eGameMode : int;
enum class eGameplayAction : int;
enum class eItemCategory : int;
enum class eMatchType : int;
enum class eMoveGender : int;
enum class eMyButton : int;
enum class ePvEEventMode : int;
enum class eRarity : int;
enum class eShowType : int;
enum class eSynergyID : int;
enum class eTierType : int;
enum class eVersusMode : int;

// Every number that a designer can change without a programmer, as the balancing file names them.
struct BalancingValues {
    WALLET_DATA PlayerWallet;
    TREASURY Treasury;
    TUTORIAL_DATA TutorialData;
    PLAYER_DATA PlayerData;
    UPGRADE_DATA CharUpgradeData;
    CHAR_DATA CharData;
    MOVE_DATA MoveData;
    APICalculation Calculation;
    GAMEPLAY_VARIABLES GameplayVariables;
    CARD_DAMAGE_DATA CardDamageVariables;
    ABILITY_VARIABLES AbilityVariables;
    CHARACTER_SETUP_DATA CharacterSetupData;
    VERSUS_SQUAD VersusSquad;
    PVE_MODE_CONFIG PvEModeConfig;
    STORY_MODE_CONFIG StoryModeConfig;
    STORY_MODE_CARD_CONFIG StoryModeCardConfig;
    TEAM_CONSTANTS TeamConstants;
    ProgressionShardsFightRewards SecProgressionShardsFightRewards;
    int InboxMessageExpiryTimeInHrs = 0;
    std::string InboxMessageURL;
    int PvEEventUnlockLevel = 3, EnergyFillingTimeInSec = 180, AllianceEnergyFillingTimeInSec = 90;
    std::int64_t StashItemExpiryTimeInMins = 43200;
    CLASS_BONUS_CONFIG ClassBonusConfig;
    BELT_BONUS_CONFIG StoryModeBeltBonusConfig, PvEBeltBonusConfig;
    int VersusUnlockLevel = 4, AllianceUnlockLevel = 5;
    PVP_CONFIG m_PvPConfig;
    RateUsConfig m_RateUsConfig;
    std::vector<PLAYER_ENERGY> m_PlayerEnergy;
    PVP_1v1_CONFIG m_PvP_1v1_Config;
    PVP_TAG_CONFIG m_PvP_Tag_Config, m_PvP_Tag_Config_3v3, m_PVP_Tag_Config_Brisko;
    PVP_RIVALS_CONFIG m_PvP_Rivals_Config;
    ALLIANCE_DATA m_allianceData;
    std::string m_PvPSingleModeBGName = "PvpBanner1v1", m_PvPRivalModeBGName = "PvpBannerRivals";
    std::array<int, 8> GachaCharacterReceivedStarRatingIndex{};  // by rarity
    int ShowGameBalancingFilePopup = 1;
    AllianceEvtScoreConfig m_AllianceEvtScoreConfig;
    AllianceWarConstants m_AllianceWarConstants;
    AllianceBattleGroupsConstants m_AllianceBGConstants;
    AllianceMultiplierConversionValue m_AllianceMultiplierConversionValue;
    SPECIAL_CURRENCY m_SpecialCurrency;
    SPECIAL2_CURRENCY m_Special2Currency;
    AUTO_FIGHT_CONSTANTS m_AutoFightConstants;
    SPECIAL_MOVE_CONFIG m_SpecialMoveConfig;
    SeasonPassVariable m_SeasonPassVariable;
    bool m_HideUnOwnedCharaters = false;
    GameVOData m_GameVOData;
    std::vector<EmptyNodeReward> m_EmptyNodeRewardCollection;

    FIELDS(PlayerWallet, Treasury, TutorialData, PlayerData, CharUpgradeData, CharData, MoveData, Calculation,
           GameplayVariables, CardDamageVariables, AbilityVariables, CharacterSetupData, VersusSquad, PvEModeConfig,
           StoryModeConfig, StoryModeCardConfig, TeamConstants, SecProgressionShardsFightRewards,
           InboxMessageExpiryTimeInHrs, InboxMessageURL, PvEEventUnlockLevel, EnergyFillingTimeInSec,
           AllianceEnergyFillingTimeInSec, StashItemExpiryTimeInMins, ClassBonusConfig, StoryModeBeltBonusConfig,
           PvEBeltBonusConfig, VersusUnlockLevel, AllianceUnlockLevel, m_PvPConfig, m_RateUsConfig, m_PlayerEnergy,
           m_PvP_1v1_Config, m_PvP_Tag_Config, m_PvP_Tag_Config_3v3, m_PVP_Tag_Config_Brisko, m_PvP_Rivals_Config,
           m_allianceData, m_PvPSingleModeBGName, m_PvPRivalModeBGName, GachaCharacterReceivedStarRatingIndex,
           ShowGameBalancingFilePopup, m_AllianceEvtScoreConfig, m_AllianceWarConstants, m_AllianceBGConstants,
           m_AllianceMultiplierConversionValue, m_SpecialCurrency, m_Special2Currency, m_AutoFightConstants,
           m_SpecialMoveConfig, m_SeasonPassVariable, m_HideUnOwnedCharaters, m_GameVOData, m_EmptyNodeRewardCollection)
};

// The balancing values of this run, and the texts that are built from names and numbers of the rules.
class GameVariables : public BalancingValues {
public:
    static const GameVariables& Instance();  // the running game's, before its start the shipped ones
    static const GameVariables& Shipped();   // a game reads these first

    void Run() { running_ = this; }  // from now on Instance is this one
    ~GameVariables() {
        if (running_ == this) running_ = nullptr;
    }
    void Load();               // the newest balancing file over these values; a missing or broken one changes nothing
    void Save() const {}       // the values are edited in their file
    std::string m_Experiment;  // that the player takes part in; empty: none

    int GetCharacterUpgradeCost(eTierType type, int xp, bool classBonus) const;
    float GetSpecialMoveDamageMultiplier(CharacterState state) const;

    // One of these abilities that the robot has not active already, else NONE. The robot may be none.
    using Abilities = std::vector<eCharacterAbility>;
    static eCharacterAbility GetGameplayAbilityRandom(const Contender* fighter, Abilities abilities);
    static eCharacterAbility GetGameplayAbilityRandomBuff(const Contender* fighter);
    static eCharacterAbility GetGameplayAbilityRandomTagBuff(const Contender* fighter);
    static eCharacterAbility GetGameplayAbilityRandomDebuff(const Contender* fighter);
    static eCharacterAbility GetGameplayAbilityRandomNoReverse(const Contender* fighter);
    static eCharacterAbility GetGameplayAbilityRandomDamage(const Contender* fighter);
    static eCharacterAbility GetGameplayAbilityRandomCriticalNext(const Contender* fighter);
    static eCharacterAbility GetGameplayAbilityRandomEnergy(const Contender* fighter);
    static eCharacterAbility GetGameplayAbilityRandomHealth(const Contender* fighter);
    static eCharacterAbility GetGameplayAbilityRandomCharge(const Contender* fighter);
    static eCharacterAbility GetGameplayAbilityRandomSpecial(const Contender* fighter);
    static eCharacterAbility GetGameplayAbilityRandomSignature(const Contender* fighter);

    // --- names, in the player's language; empty for a value that has none
    static std::string GetModeName(eGameMode mode);
    static std::string GetFightTypeOnly(eFightType type);
    static std::string GetMatchFightName(eFightType type);
    static std::string GetMatchFightInfo(eFightType type);
    static std::string GetMatchTypeName(eMatchType type);
    static std::string GetMatchTypeInfo(eMatchType type, eArenaType arena);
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
    static std::string GetItemCatName(eItemCategory category, int subtype1, int subtype2);
    static std::string GetGameplayActionName(eGameplayAction action);
    static std::string GetSynergyName(eSynergyID id);
    static std::string GetSynergyDesc(eCharStatTypeID stat);
    static std::string GetSynergyDescShort(eCharStatTypeID stat);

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

    // --- abilities: names, triggers, effects. With synergy the numbers are this robot's own.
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

private:
    void JoinExperiment();
    static inline const GameVariables* running_ = nullptr;
};
