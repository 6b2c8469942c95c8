#pragma once
#include <array>
#include <cstdint>

#include "config/AbilityBalancing.h"
#include "config/AccountBalancing.h"
#include "config/FightBalancing.h"
#include "config/ProgressBalancing.h"
#include "config/VersusBalancing.h"
#include "engine/base/Ptr.h"

enum class CharacterState : int;
enum class eTierType : int;

// All values of the balancing file. The members are named like its keys.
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
    // How many of the latest robots from loot cases are remembered, by rarity.
    std::array<int, 8> GachaCharacterReceivedStarRatingIndex{};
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

class GameVariables : public BalancingValues {
public:
    static const GameVariables& Instance();  // the values of the running game, or the shipped ones before it starts
    static const GameVariables& Shipped();

    void Run() { running_ = this; }
    ~GameVariables() {
        if (running_ == this) running_ = nullptr;
    }
    // Reads the newest balancing file. If it is missing or broken, the values stay.
    void Load();
    void Save() const {}
    std::string m_Experiment;  // empty if the player takes part in no experiment

    int GetCharacterUpgradeCost(eTierType type, int xp, bool classBonus) const;
    float GetSpecialMoveDamageMultiplier(CharacterState state) const;

private:
    void JoinExperiment();
    static inline const GameVariables* running_ = nullptr;
};
