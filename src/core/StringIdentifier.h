#pragma once
#include <string>

class CharacterDetails;

// The fixed texts that many parts of the game share. A path names an asset without its ending; one that ends in "/" is
// a folder, to which the caller adds a name.
class StringIdentifier {
public:
    // --- keys of the main navigation's texts
    static constexpr const char* LOC_homeLocalizationKey = "k_NAV_HOME";
    static constexpr const char* LOC_squadLocalizationKey = "k_NAV_SQUAD";
    static constexpr const char* LOC_storyLocalizationKey = "k_NAV_STORY";
    static constexpr const char* LOC_eventsLocalizationKey = "k_NAV_EVENTS";
    static constexpr const char* LOC_allianceLocalizationKey = "k_NAV_ALLIANCE";
    static constexpr const char* LOC_versusLocalizationKey = "k_NAV_VERSUS";
    static constexpr const char* LOC_lootLocalizationKey = "k_NAV_LOOT";

    // --- objects that are found by name
    static constexpr const char* GAME_CONTROLLER_NAME = "GameManager";
    static constexpr const char* LevelManagerObject = "LevelManagers";
    static constexpr const char* ArenaManagerObject = "ArenaManagers";
    static constexpr const char* UIManagerObject = "UIManager";
    static constexpr const char* LoadingSceneObject = "LoadingSceneObject";

    // --- folders of pictures, robots and sounds
    static constexpr const char* UI_PREFAB_DEFAULT = "03_UI_Assets/Prefabs/";
    static constexpr const char* UI_PREFAB_MENU = "03_UI_Assets/Prefabs/Menu/";
    static constexpr const char* UI_PREFAB_GAME = "03_UI_Assets/Prefabs/Game/";
    static constexpr const char* UI_PREFAB_POPUP = "03_UI_Assets/Prefabs/Popup/";
    static constexpr const char* UI_PREFAB_MISC = "03_UI_Assets/Prefabs/Misc/";
    static constexpr const char* UI_TEXTURE_DEFAULT = "03_UI_Assets/TexturesUI/";
    static constexpr const char* AUDIO_GROUP = "14_AudioAssets/";
    static constexpr const char* AUG_ICON_PATH = "03_UI_Assets/Aug_Icons/";
    static constexpr const char* CHAR_ICON_PATH = "03_UI_Assets/Char_Icons/";
    static constexpr const char* CHAR_PREFAB_PATH = "06_RobotAssets/Prefabs/";
    static constexpr const char* CHAR_ANIMATION_PATH = "06_RobotAssets/Animations/";
    static constexpr const char* PATH_INTRO_SFX = "14_AudioAssets/Intro/";
    static constexpr const char* PATH_WIN_SFX = "14_AudioAssets/Win/";
    static constexpr const char* PATH_ROBOTSPECIFIC_VO = "VO/Robot_Specific/";
    static constexpr const char* PATH_MOVESPECIFIC_SOUND = "Characters/Move Specific/";
    static constexpr const char* PATH_UPGRADE_ANIMATION = "06_RobotAssets/Animations/UnlockUpgrade/";
    static constexpr const char* PATH_UPGRADE_SFX = "14_AudioAssets/Upgrade/";

    // --- catalogues and other records
    static constexpr const char* SO_PATH_AI_CONFIG_COUNTER_MATRICES = "04_AI_Configs/Weighted_Matrices/";
    static constexpr const char* SO_PATH_AI_CONFIG_DECISION_MATRICES = "04_AI_Configs/Weighted_Matrices/";
    static constexpr const char* SO_PATH_AI_CONFIG_BEHAVOIUR = "04_AI_Configs/Behaviour_Info/";
    static constexpr const char* SO_PATH_MOVE_RELATION = "09_MoveRelationInfo/MoveRelation";
    static constexpr const char* SO_PATH_CARDS_COLLECTION = "07_CardCollection/Cards/CardCollection";
    static constexpr const char* SO_PATH_CHARACTER_COLLECTION = "08_CharacterDataAssets/CharacterCollection";
    static constexpr const char* SO_PATH_CHAR_RANK_CONFIG_COLLECTION =
        "08_CharacterDataAssets/CharacterStar/RankConfigCollection";
    static constexpr const char* SO_PATH_CHAR_MASTER_COLLECTION = "08_CharacterDataAssets/CharMasterCollection";
    static constexpr const char* SO_PATH_PINS_COLLECTION = "10_PinCollection/PinCollection";
    static constexpr const char* SO_PATH_MORPH_DATA = "11_MorphData/MorphData";
    static constexpr const char* SO_PATH_RANK_UP_COLLECTION = "13_ItemCollections/RankUpMaterials/RankUpCollection";
    static constexpr const char* SO_PATH_LEVEL_UP_COLLECTION = "13_ItemCollections/LevelUpMaterials/LevelUpCollection";
    static constexpr const char* SO_PATH_PLAYER_XP_LEVEL = "02_PlayerData/PlayerXpLevel";
    static constexpr const char* SO_PATH_CHARACTER_SLOTS = "02_PlayerData/";
    static constexpr const char* SO_PATH_BOOST_COLLECTION = "13_ItemCollections/Boosts/BoostCollection";
    static constexpr const char* SO_PATH_ALLIANCE_BOOST_COLLECTION =
        "13_ItemCollections/Boosts/AllianceBoostCollection";
    static constexpr const char* SO_PATH_HEAL_REVIVE_COLLECTION =
        "13_ItemCollections/HealReviveKits/HealReviveCollection";
    static constexpr const char* SO_PATH_ALLIANCE_HEAL_REVIVE_COLLECTION =
        "13_ItemCollections/AllianceHealReviveKits/AllianceHealReviveCollection";
    static constexpr const char* SO_PATH_ENERGY_REFILLS_COLLECTION =
        "13_ItemCollections/EnergyRefills/EnergyRefillsCollection";
    static constexpr const char* SO_PATH_MODE_ENERGY_COLLECTION =
        "13_ItemCollections/ModeEnergyRefills/ModeEnergyCollection";
    static constexpr const char* SO_PATH_ABILITY_COLLECTION =
        "08_CharacterDataAssets/CharacterAbilities/AbilitiesCollection";
    static constexpr const char* SO_PATH_SYNERGY_COLLECTION =
        "08_CharacterDataAssets/CharacterSynergies/SynergyCollection";
    static constexpr const char* SO_PATH_OVERDRIVE_RWD = "08_CharacterDataAssets/OverDriveRewards/OverDriveRwdData";
    static constexpr const char* SO_PATH_GACHA_POOL_COLLECTION = "13_ItemCollections/Gacha/GachaPoolCollection";
    static constexpr const char* SO_PATH_GACHA_COLLECTION = "13_ItemCollections/Gacha/GachaCollection";
    static constexpr const char* SO_PATH_GACHA_SHARED_KEY_COLLECTION =
        "13_ItemCollections/Gacha/GachaSharedKeyCollection";
    static constexpr const char* SO_PATH_FIXED_SEASON_NARRATION_DATA = "20_Narration/NarrationData";
    static constexpr const char* SO_PATH_EPISODE_NARRATION_DATA = "20_Narration/EpisodeNarrationData_TEST";
    static constexpr const char* SO_PATH_SEASON_NARRATION_DATA = "20_Narration/SeasonNarrationData_TEST";
    static constexpr const char* SO_PATH_STORE_DATA = "13_ItemCollections/StoreData/StoreData";
    static constexpr const char* SO_PATH_STORE_DATA_TEST = "13_ItemCollections/StoreData/StoreDataTest";
    static constexpr const char* SO_PATH_BUNDLE_ITEM_DATA = "13_ItemCollections/Bundle/BundlePackCollection";
    static constexpr const char* SO_PATH_DAILY_OFFER_DATA = "13_ItemCollections/Offers/DailyOffer";
    static constexpr const char* SO_PATH_INGAME_OFFER_DATA = "13_ItemCollections/Offers/IngameOffer";
    static constexpr const char* SO_PATH_PRODUCT_VALUES_DATA = "13_ItemCollections/StoreData/ProductValues";
    static constexpr const char* SO_PATH_DAILY_REWARDS_DATA = "Assets/Resources/23_DailyRewardData/";
    static constexpr const char* SO_PATH_DAILY_REWARDS_INDEX = "23_DailyRewardData/(DailyRewardIndex)";
    static constexpr const char* SO_PATH_REWARD_POOL_COLLECTION = "13_ItemCollections/Rewards/RewardPoolCollection";
    static constexpr const char* SO_PATH_STORY_MODE_REWARD_COLLECTION =
        "13_ItemCollections/Rewards/StoryModeRewardCollection";
    static constexpr const char* SO_PATH_DAILY_REWARDS_JSON =
        "QuorvelGamesData/game_variable_api_files/cdn_files/DailyRewards/";
    static constexpr const char* SO_PATH_DAILY_REWARDS_ASSET = "23_DailyRewardData/";
    static constexpr const char* SO_PATH_DAILY_REWARDS_INDEX_JSON =
        "QuorvelGamesData/game_variable_api_files/cdn_files/DailyRewards/DailyRewardIndex";
    static constexpr const char* SO_PATH_PVP_1V1_MODE_REWARD_COLLECTION = "13_ItemCollections/Rewards/PVP_1v1_Rewards";
    static constexpr const char* SO_PATH_PVP_TAG_MODE_REWARD_COLLECTION = "13_ItemCollections/Rewards/PVP_Tag_Rewards";
    static constexpr const char* SO_PATH_PVP_RIVALS_MODE_REWARD_COLLECTION =
        "13_ItemCollections/Rewards/PvPRivalsRewards";
    static constexpr const char* SO_PATH_ACHIEVEMENT_CONFIG = "25_Achievements/AchievementConfigData";
    static constexpr const char* SO_PATH_GAME_ALLIANCE = "24_AllianceData/";
    static constexpr const char* SO_PATH_TITLE_MATCH_OFFER = "13_ItemCollections/TitleOffer/TitleOfferRewards";
    static constexpr const char* SO_PATH_UPGRADE_OFFER = "13_ItemCollections/UpgradeOffer/UpgradeOffer";
    static constexpr const char* SO_PATH_XP_LEVELUP_REWARD = "13_ItemCollections/Rewards/XpLevelUpRewards";
    static constexpr const char* SO_PATH_OVERDRIVE_COLLECTION =
        "13_ItemCollections/OverDriveMaterials/OverDriveMatCollection";
    static constexpr const char* SO_PATH_SMASHING_SKILL_COLLECTION =
        "13_ItemCollections/Skills/SmashingSkillsCollection";
    static constexpr const char* SO_PATH_REWARD_BOX_COLLECTION = "13_ItemCollections/RewardBox/RewardBoxData";
    static constexpr const char* SO_PATH_LOCAL_PUSH_DATA = "Assets/Resources/26_LocalPushNotification/";
    static constexpr const char* SO_PATH_ALTERNATE_LOC_DATA = "Assets/Resources/27_AlternateLocData/";
    static constexpr const char* SO_PATH_STYLE_SKILL_COLLECTION = "13_ItemCollections/Skills/StyleSkillsCollection";
    static constexpr const char* SO_PATH_STEAL_SKILL_COLLECTION = "13_ItemCollections/Skills/StealSkillsCollection";
    static constexpr const char* SO_PATH_PVE_EVENT_REWARD_COLLECTION =
        "13_ItemCollections/Rewards/PvEEventRewardCollection";
    static constexpr const char* SO_PATH_ALLIANCE_EVENT_REWARD_COLLECTION =
        "13_ItemCollections/Rewards/AllianceEventRewardCollection";
    static constexpr const char* SO_PATH_SEASON_PASS_COLLECTION = "13_ItemCollections/SeasonPass/SeasonPassCollection";
    static constexpr const char* SO_PATH_ALLIANCE_WAR_SCORE_INFO = "24_AllianceData/AllianceWarScoreInfo";
    static constexpr const char* SO_PATH_ALLIANCE_WAR_REWARDS = "24_AllianceData/AllianceWarReward";
    static constexpr const char* SO_PATH_PLAYER_XP_LEVEL_CONFIG = "GameBalancing/PlayerXpLevelConfig.txt";
    static constexpr const char* SO_PATH_TIERED_COUNTRY = "13_ItemCollections/StoreData/TieredCountry";
    static constexpr const char* SO_PATH_PLAYLIST_INFO_EDITOR = "Assets/Resources/28_Playlists/";
    static constexpr const char* SO_PATH_PLAYLIST_INFO = "28_Playlists/";
    static constexpr const char* SO_PATH_VIP_SYSTEM_DATA = "13_ItemCollections/VIPSystem/VIPSystem";
    static constexpr const char* SO_PATH_AUTO_WIN_TICKET_COLLECTION =
        "13_ItemCollections/VIPSystem/AutoWinTicketCollection";
    static constexpr const char* SO_PATH_BRISKO_RWD_COLLECTION =
        "13_ItemCollections/SponsoredEvents/BriskoEvents/BriskoRwdCollection";
    static constexpr const char* SO_PATH_DONATION_COLLECTION = "24_AllianceData/Donation Data";
    static constexpr const char* SO_PATH_CHAR_OUTFIT_COLLECTION =
        "08_CharacterDataAssets/CharOutFits/CharOutFitCollection";
    static constexpr const char* SO_PATH_ALLIANCE_BATTLE_GROUPS_COSTING =
        "24_AllianceData/AllianceBattleGroupsCostingData";
    static constexpr const char* SO_PATH_ALLIANCE_EVENT_SET_ITEMS_USAGE =
        "24_AllianceData/AllianceEventSetItemsUsageLimit";
    static constexpr const char* SO_PATH_ALLIANCE_POINT_MULTIPLIER_COLLECTION =
        "13_ItemCollections/AllianceData/AlliancePointMultipliersCollection";
    static constexpr const char* SO_PATH_VS_BOOST_COLLECTION = "13_ItemCollections/Boosts/VSBoostCollection";
    static constexpr const char* SO_PATH_VS_CHAR_WEIGHTS = "29_VS_Revamp/VS_CHAR_WEIGHTS";
    static constexpr const char* SO_PATH_INCREMENTAL_PRICING = "13_ItemCollections/StoreData/IncrementalPricing";
    static constexpr const char* SO_PATH_BADGE_DATA_COLLECTION = "13_ItemCollections/Badges/BadgeDataCollection";
    static constexpr const char* SO_PATH_ENDLESS_EVENT_SO = "30_EndlessEvents/";
    static constexpr const char* SO_PATH_ZELTCARDS_COLLECTION = "07_ZELTCardCollection/Cards/ZELTCardCollection";
    static constexpr const char* SO_PATH_MOVE_DATA_COLLECTION = "07_ZELTCardCollection/MoveDataCollection";
    static constexpr const char* SO_PATH_FIGHT_DATA_COLLECTION = "12_ProgressionData/FightInfoCollection";

    // --- files that the service may replace
    static constexpr const char* CDN_PATH_CHARACTER_FILES = "CharacterFiles/Char_Master_Collection.txt";
    static constexpr const char* CDN_PATH_CHAR_RANK_CONFIG_COLLECTION_FILES =
        "CharacterFiles/CharRankConfigCollection.txt";
    static constexpr const char* CDN_PATH_ABILITY_FILES = "AbilityFiles/AbilitiesConfig.txt";
    static constexpr const char* CDN_PATH_LEVEL_CONFIG_FILES = "CharacterFiles/LevelConfigFiles/";
    static constexpr const char* CDN_PATH_RANKUP_REQ_CONFIG_FILES = "CharacterFiles/RankUpReqConfigFiles/";
    static constexpr const char* CDN_PATH_RANK_CONFIG_FILES = "CharacterFiles/RankConfigFiles/";
    static constexpr const char* CDN_PATH_SYNERGY_FILES = "SynergyFiles/SynergyCollection.txt";
    static constexpr const char* CDN_PATH_DECK_FILES = "CharacterDecks/";
    static constexpr const char* CDN_PATH_CARD_COLLECTION_FILES = "CardCollection/";
    static constexpr const char* CDN_PATH_OVERDRIVE_RWD_FILES = "OverDriveRewards/OverDriveRewards.txt";
    static constexpr const char* CDN_PATH_LEVELUP_COLLECTION_FILES =
        "ItemCollections/LevelUpMaterials/LevelUpCollection.txt";
    static constexpr const char* CDN_PATH_RANKUP_COLLECTION_FILES =
        "ItemCollections/RankUpMaterials/RankUpCollection.txt";
    static constexpr const char* CDN_PATH_BOOST_COLLECTION_FILES = "ItemCollections/Boosts/BoostCollection.txt";
    static constexpr const char* CDN_PATH_HEAL_REVIVE_COLLECTION_FILES =
        "ItemCollections/HealReviveKits/HealReviveCollection.txt";
    static constexpr const char* CDN_PATH_ALLIANCE_HEAL_REVIVE_COLLECTION_FILES =
        "ItemCollections/AllianceHealReviveKits/AllianceHealReviveCollection.txt";
    static constexpr const char* CDN_PATH_ENERGY_REFILLS_FILES =
        "ItemCollections/EnergyRefills/EnergyRefillsCollection.txt";
    static constexpr const char* CDN_PATH_MODE_ENERGY_REFILLS_FILES =
        "ItemCollections/ModeEnergyRefills/ModeEnergyCollection.txt";
    static constexpr const char* CDN_PATH_AI_BALANCE_INFO = "AI_Configs/Behaviour_Info/OpponentBalanceInfo.txt";
    static constexpr const char* CDN_PATH_AI_MATRICES = "AI_Configs/Weighted_Matrices/";
    static constexpr const char* CDN_PATH_GAME_BALANCING = "GameBalancing/";
    static constexpr const char* CDN_PATH_GAME_ALLIANCE = "Alliance/";
    static constexpr const char* CDN_PATH_DAILY_REWARDS_JSON = "DailyRewards/";
    static constexpr const char* CDN_PATH_DAILY_REWARDS_INDEX_JSON = "DailyRewards/DailyRewardIndex";
    static constexpr const char* CDN_PATH_OVERDRIVE_COLLECTION_FILES =
        "ItemCollections/OverDriveMaterials/OverDriveCollection.txt";
    static constexpr const char* CDN_PATH_SMASHING_SKILLS_COLLECTION_FILES =
        "ItemCollections/Skills/SmashingSkillsCollection.txt";
    static constexpr const char* CDN_PATH_STYLE_SKILL_COLLECTION_FILES =
        "ItemCollections/Skills/StyleSkillsCollection.txt";
    static constexpr const char* CDN_PATH_STEAL_SKILL_COLLECTION_FILES =
        "ItemCollections/Skills/StealSkillsCollection.txt";
    static constexpr const char* CDN_PATH_AUTO_WIN_TICKET_COLLECTION_FILES =
        "ItemCollections/AutoWinTicket/AutoWinTicketCollection.txt";
    static constexpr const char* CDN_PATH_BRISKO_RWD_COLLECTION =
        "ItemCollections/SponsoredEvents/BriskoEvents/BriskoRwdCollection.txt";
    static constexpr const char* CDN_PATH_PLAYER_TEAM_CONFIG_FILE = "PlayerTeamSystem/PlayerTeamConfig.txt";
    static constexpr const char* CDN_PATH_CHAR_OUTFIT_FILE = "CharacterFiles/CharOutFits/CharOutFitCollection.txt";
    static constexpr const char* CDN_PATH_DONATION_COLLECTION = "Alliance/DonationData.txt";
    static constexpr const char* CDN_PATH_VS_BOOST_COLLECTION_FILES =
        "ItemCollections/Boosts/VersusBoostCollection.txt";
    static constexpr const char* CDN_PATH_ALLIANCE_POINT_MULTIPLIER =
        "ItemCollections/AllianceData/AlliancePointMultiplier.txt";
    static constexpr const char* CDN_PATH_VS_CHAR_WEIGHTS = "29_VS_Revamp/VS_CHAR_WEIGHTS.txt";
    static constexpr const char* CDN_PATH_BADGE_COLLECTION_FILES = "ItemCollections/Badges/BadgeDataCollection.txt";
    static constexpr const char* CDN_PATH_ROBOT_SPEED = "RobotSpeedData/RobotSpeedInfo.txt";
    static constexpr const char* CDN_PATH_MOVE_DATA_COLLECTION = "MoveDataCollection/MoveDataCollection.json";
    static constexpr const char* CDN_PATH_FIGHTINFO_DATA = "12_ProgressionData/FightInfoCollection.json";
    static constexpr const char* DEBUG_PATH_CHARACTER_FILES = "/DebugFiles/Char_Master_Collection_DEBUG_CSV.csv";
    static constexpr const char* DEBUG_PATH_SYNERGY_FILES = "/DebugFiles/SynergyCollection_DEBUG_CSV.csv";

    // --- marks, separators, names of stored settings
    static constexpr const char* NULL_ = "NULL";
    static constexpr const char* NONE = "NONE";
    static constexpr const char* ITEM_ID_DELIMETER = ".";
    static constexpr const char* ITEM_DONATION_DELIMETER = "`";
    static constexpr const char* EULA_PREF_KEY = "EulaAccepted";
    static constexpr const char* DONATION_ITEM_PREF_KEY = "LastDonationItem";
    static constexpr const char* QUIT_WITH_OUTRO = "QUIT_WITH_OUTRO";
    static constexpr const char* QUIT_WITHOUT_OUTRO = "QUIT_WITHOUT_OUTRO";
    static constexpr const char* PLAYLIST_STATE_PREFS_KEY = "PLAYLIST_PREFS_STATE";
    static constexpr const char* ALLIANCE_INVITE_SEP = "`";
    static constexpr const char* SEP_STORY_PROG_DATA = "&%";
    static constexpr const char* SEP_STORY_DATA = "!@";
    static constexpr const char* SEP_ABLITY = "1^";
    static constexpr const char* SEP_ABLITY_PLAYER = "2^";
    static constexpr const char* GIFT_COUNT_SEP = "@";
    static constexpr const char* KILLER_KEY = "KillerKey";
    static constexpr const char* NEW_SAVE_FORMAT = "2";
    static constexpr const char* MODES_UNLOCKED = "ModesUnlocked";
    static constexpr const char* MODES_SEPERATOR = ";";
    static constexpr const char* CACHED_COUNTRY_PREF_KEY = "cpk";
    static constexpr const char* FACEBOOK_LOGIN_NOTIFIED = "LoginFB_NotificationShown";

    // --- marks of requests, chat messages and the alliance
    static constexpr const char* ALLIANCE_USER_INFO_TAG = "SUMMARY_DATA_FOR_ALLIANCE";
    static constexpr const char* ALLIANCE_STAT_INFO_TAG = "SUMMARY_DATA_FOR_ALLIANCE_SILENT";
    static constexpr const char* CHAT_PAYLOAD_COOP_EVENT = "COOP_EVENT_PAYLOAD";
    static constexpr const char* CHAT_PAYLOAD_COOP_EVENT_GROUP = "COOP_EVENT_GROUP_PAYLOAD";
    static constexpr const char* CHAT_PAYLOAD_SINGLE_PLAYER_EVENT = "CHAT_PAYLOAD_SINGLE_PLAYER_EVENT";
    static constexpr const char* CHAT_PAYLOAD_ALLIANCE_CLAN_TAG_FILTER = "AllianceEventChat_<clan_id>";
    static constexpr const char* CHAT_PAYLOAD_ALLIANCE_CLAN_TAG_PREFIX = "AllianceEventChat_";
    static constexpr const char* CHAT_PAYLOAD_ALLIANCE_CLAN_TAG_SUFFIX = "<clan_id>";
    static constexpr const char* CHAT_PAYLOAD_ALLIANCE_USER_DETAIL_TAG = "CHAT_PAYLOAD_ALLIANCE_USER_DETAIL_TAG";
    static constexpr const char* ALLIANCE_SERVER_ERROR_FLYER = "ALLIANCE_SERVER_ERROR_FLYER";
    static constexpr const char* ALLIANCE_INVITE_PREFIX = "ALLIANCE_INVITE_PREFIX";
    static constexpr const char* ALLIANCE_INVITE_INFO_TAG = "ALLIANCE|INVITE|INFO|TAG";
    static constexpr const char* ALLIANCE_INFO_BUBBLE_POP = "ALLIANCE_INFO_BUBBLE_POP";
    static constexpr const char* ALLIANCE_LEADERBOARD_CLANINFO = "ALLIANCE_LEADERBOARD_CLANINFO";
    static constexpr const char* ALLIANCE_INVITE_REFRESH_TAG = "INT_R";
    static constexpr const char* ALLIANCE_EVENTS_CLAN_SAVE_TAG_PREFIX = "AEV_";
    static constexpr const char* ALLIANCE_EVENT_ACTIVITY_CLAN_LOCK = "ALLIANCE_EVENT_ACTIVITY_CLAN_LOCK";
    static constexpr const char* ALLIANCE_GLOBAL_LBS_FETCH_TAG = "AGLFT";
    static constexpr const char* ALLIANCE_GET_PROFILE_FOR_EXTRAS = "ALLIANCE_GET_PROFILE_FOR_EXTRAS";
    static constexpr const char* ALLIANCE_CREATE_CLAN = "CreateClan";
    static constexpr const char* RECEIVE_INVITE_PROFILE_SCORE_UPDATE = "RIPSU";
    static constexpr const char* DONATION_REPLY_ITEM_TAG = "DONATION_REPLY_ITEM_TAG";
    static constexpr const char* GIFTING_ITEM_TAG = "GIFTING_ITEM_TAG";
    static constexpr const char* GIFT_ITEM_NAME = "GIFT_ITEM";
    static constexpr const char* ALLIANCE_INV_REFRESH_TAG = "IN_R";

    // --- names of animation events and states
    static constexpr const char* FUNCTION_REVERSAL_WINDOW_END = "ReversalResponseWindow_End";
    static constexpr const char* EVENT_MORPH_START = "StartMorphEvent";
    static constexpr const char* EVENT_MORPH_END = "EndMorphEvent";
    static constexpr const char* STATE_MACHINE_VAR_ROPECONTROL = "RopeControl";
    static constexpr const char* STATE_MACHINE_VAR_FORCEEXIT = "ForceExit";

    // "Male" or "Female": the word in the paths of what differs by gender.
    static std::string GetMaleFemaleString(const CharacterDetails& details);
    static std::string GetMaleFemaleString(bool isMale) { return isMale ? "Male" : "Female"; }

    // --- folders of the card decks
    static std::string Get_Path_PlayerClassDeck(bool isMale);
    static std::string Get_Path_FightSpecificDeck(bool isMale);
    static std::string Get_Path_PlayerDeck(bool isMale);
    static std::string Get_Path_CommonMoveDeck();
    static std::string Get_Path_RobotSpecificDeck();
};
