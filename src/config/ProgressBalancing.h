#pragma once
#include <string>
#include <vector>

#include "config/EPISODE_AI_CONFIG.h"
#include "core/Currency.h"
#include "engine/base/Fields.h"

enum class eArenaType : int;
enum class eCharacterNames : int;
enum class eDifficulty : int;
enum class eRarity : int;

struct PVE_MODE_CONFIG {
    int MediumLevelRequirement = 0, HardLevelRequirement = 5, InsaneLevelRequirement = 6;
    float EasyStatMin = 1, EasyStatMax = 1, MediumStatMin = 1, MediumStatMax = 1, HardStatMin = 1, HardStatMax = 1,
          InsaneStatMin = 1, InsaneStatMax = 1;
    int CompletionStatMin = 0, CompletionStatMax = 0;
    float DiffDisplayMin = 0, DiffDisplayMax = 0;
    int EasyReplayMax = 0, MediumReplayMax = 0, HardReplayMax = 0, InsaneReplayMax = 0;
    float RatingWarningPopupMulti = 1.4f;
    // The least rating of the strongest opponent, by difficulty: a share of the rating of the player's third best
    // robot.
    std::vector<float> LeastOpponentShares;

    FIELDS(MediumLevelRequirement, HardLevelRequirement, InsaneLevelRequirement, EasyStatMin, EasyStatMax,
           MediumStatMin, MediumStatMax, HardStatMin, HardStatMax, InsaneStatMin, InsaneStatMax, CompletionStatMin,
           CompletionStatMax, DiffDisplayMin, DiffDisplayMax, EasyReplayMax, MediumReplayMax, HardReplayMax,
           InsaneReplayMax, RatingWarningPopupMulti, LeastOpponentShares)
};

// The opponents of one difficulty: multipliers by the number of slots in the squad, and for each rarity the rating of
// the player's robots from which it appears (-1: never).
struct OPPONENT_GENERATION_CONFIG {
    float DiffMinMultiplier = 12, DiffMaxMultiplier = 48, DiffMinMultiplier_4Slot = 25, DiffMaxMultiplier_4Slot = 150,
          DiffMinMultiplier_5Slot = 50, DiffMaxMultiplier_5Slot = 200;
    std::vector<float> StarRatingStartSeason;

    FIELDS(DiffMinMultiplier, DiffMaxMultiplier, DiffMinMultiplier_4Slot, DiffMaxMultiplier_4Slot,
           DiffMinMultiplier_5Slot, DiffMaxMultiplier_5Slot, StarRatingStartSeason)
};

struct EPISODE_GENERATION_CONFIG {
    float XpLevelWeight = 0.3f, AvgRatingWeight = 0.5f, EpCompWeight = 0.05f;
    int NumTopChars = 3;
    float MinDifference = 1500;
    // Story opponents are chosen to suit the player's robots, but for a rating of at least this value, multiplied by
    // the account level minus 4, up to a limit.
    float LeastRatingByLevel = 0;
    std::vector<OPPONENT_GENERATION_CONFIG> DifficultyConfig;

    FIELDS(XpLevelWeight, AvgRatingWeight, EpCompWeight, NumTopChars, MinDifference, LeastRatingByLevel,
           DifficultyConfig)
};

struct STORY_MODE_CONFIG {
    int MinEpisodesInASeason = 3, MaxEpisodesInASeason = 5, RatingDiffPercentageForTagFight = 10;
    // Only decides whether new episodes of the default story are announced. That story is always available.
    bool EndlessSeasonEnabled = false;
    EPISODE_GENERATION_CONFIG EpisodeConfig;
    EPISODE_AI_CONFIG AIConfig;
    int MediumLevelRequirement = 0, HardLevelRequirement = 5, InsaneLevelRequirement = 6;
    float ChoiceNodeRewardMultiplier = 1.2f;
    int FixedSeasonCount = 5, ExtStoryCount = 1;

    FIELDS(MinEpisodesInASeason, MaxEpisodesInASeason, RatingDiffPercentageForTagFight, EndlessSeasonEnabled,
           EpisodeConfig, AIConfig, MediumLevelRequirement, HardLevelRequirement, InsaneLevelRequirement,
           ChoiceNodeRewardMultiplier, FixedSeasonCount, ExtStoryCount)
};

// Web addresses of the stories' pictures. Without one, the game's own picture is shown.
struct STORY_MODE_CARD_CONFIG {
    std::string m_DefaultStoryCardUrl;
    std::vector<std::string> m_ExtendedStoryCardUrlList;

    void UpdateImagesFromServer();
    static bool IsImageUploadedOnServer(const std::string& imageName);

    FIELDS(m_DefaultStoryCardUrl, m_ExtendedStoryCardUrlList)
};

struct TEAM_CONSTANTS {
    float m_Wt_TeamRating_Star1 = 1, m_Wt_TeamRating_Star2 = 1, m_Wt_TeamRating_Star3 = 1, m_Wt_TeamRating_Star4 = 1,
          m_Wt_TeamRating_Star5 = 1, m_Wt_TeamRating_Star6 = 1, m_Wt_TeamRating_Hero = 1, m_Wt_TeamRating_Rising = 1,
          m_Wt_TeamRating_Star1_opp = 1, m_Wt_TeamRating_Star2_opp = 1, m_Wt_TeamRating_Star3_opp = 1,
          m_Wt_TeamRating_Star4_opp = 1, m_Wt_TeamRating_Star5_opp = 1, m_Wt_TeamRating_Star6_opp = 1,
          m_Wt_TeamRating_Hero_opp = 1, m_Wt_TeamRating_Rising_opp = 1, targetRatingEasyFactor = 0.05f,
          targetRatingMedFactor = 0.1f, targetRatingHardFactor = 0.15f;
    int targetRatingNumTop = 3;
    bool useNewTargetRating = true;
    float tRatingStoryEasyMultiplierMin = 0.75f, tRatingStoryEasyMultiplierMax = 0.85f,
          tRatingStoryMediumMultiplierMin = 0.95f, tRatingStoryMediumMultiplierMax = 1.05f,
          tRatingStoryHardMultiplierMin = 1.25f, tRatingStoryHardMultiplierMax = 1.35f, meterRatingConstant = 1.25f,
          meterHealthConstant = 1.1f;

    FIELDS(m_Wt_TeamRating_Star1, m_Wt_TeamRating_Star2, m_Wt_TeamRating_Star3, m_Wt_TeamRating_Star4,
           m_Wt_TeamRating_Star5, m_Wt_TeamRating_Star6, m_Wt_TeamRating_Hero, m_Wt_TeamRating_Rising,
           m_Wt_TeamRating_Star1_opp, m_Wt_TeamRating_Star2_opp, m_Wt_TeamRating_Star3_opp, m_Wt_TeamRating_Star4_opp,
           m_Wt_TeamRating_Star5_opp, m_Wt_TeamRating_Star6_opp, m_Wt_TeamRating_Hero_opp, m_Wt_TeamRating_Rising_opp,
           targetRatingEasyFactor, targetRatingMedFactor, targetRatingHardFactor, targetRatingNumTop,
           useNewTargetRating, tRatingStoryEasyMultiplierMin, tRatingStoryEasyMultiplierMax,
           tRatingStoryMediumMultiplierMin, tRatingStoryMediumMultiplierMax, tRatingStoryHardMultiplierMin,
           tRatingStoryHardMultiplierMax, meterRatingConstant, meterHealthConstant)
};

struct UPGRADE_DATA {
    float LEVEL_UP_COST_FACTOR = 1.5f, LEVEL_UP_COST_FACTOR_TIER_1 = 1.1f, LEVEL_UP_COST_FACTOR_TIER_2 = 1.1f,
          LEVEL_UP_COST_FACTOR_TIER_3 = 1.1f, LEVEL_UP_COST_FACTOR_TIER_4 = 1.1f, LEVEL_UP_COST_FACTOR_TIER_5 = 1.1f;

    FIELDS(LEVEL_UP_COST_FACTOR, LEVEL_UP_COST_FACTOR_TIER_1, LEVEL_UP_COST_FACTOR_TIER_2, LEVEL_UP_COST_FACTOR_TIER_3,
           LEVEL_UP_COST_FACTOR_TIER_4, LEVEL_UP_COST_FACTOR_TIER_5)
};

struct CHAR_DATA {
    float OVERDRIVE_LEVEL_PERCENT = 2;
    int MAX_OVERDRIVE_COUNT = 50, MAX_OVERDRIVE_ITEM_COUNT = 10, MAX_SMASH_SKILL_PER_CHAR = 10,
        MAX_STEAL_SKILL_PER_CHAR = 10;

    FIELDS(OVERDRIVE_LEVEL_PERCENT, MAX_OVERDRIVE_COUNT, MAX_OVERDRIVE_ITEM_COUNT, MAX_SMASH_SKILL_PER_CHAR,
           MAX_STEAL_SKILL_PER_CHAR)
};

// Percentages added to a robot's values.
struct StatBoost {
    float health = 0, damage = 0, critical = 0, energy = 0, block = 0, ability = 0;

    FIELDS(health, damage, critical, energy, block, ability)
};

// What a robot gains against the class that its own class beats, and what it loses against the class that beats its
// own.
struct CLASS_BONUS_CONFIG {
    StatBoost PositiveBonus, NegativeBonus;

    FIELDS(PositiveBonus, NegativeBonus)
};

struct BELT_BONUS_CONFIG {
    float Multiplier = 0;
    int ActiveDuration = 0;

    FIELDS(Multiplier, ActiveDuration)
};

// What the player gets for an empty node of a map. If a difficulty occurs twice, its first entry counts.
struct EmptyNodeReward {
    eDifficulty m_difficulty{};
    eCurrency m_currecyType = eCurrency::Gold;
    int m_minCount = 0, m_maxCount = 0;

    FIELDS(m_difficulty, m_currecyType, m_minCount, m_maxCount)
};

struct ProgressionShardsFightRewards {
    int StoryModeShardsEasy = 200, EventModeShardsEasy = 200, StoryModeShardsMedium = 200, EventModeShardsMedium = 200,
        StoryModeShardsHard = 200, EventModeShardsHard = 200, StoryModeShardsInsane = 200, EventModeShardsInsane = 200,
        AllianceModeShardsEasy = 200, AllianceModeShardsMedium = 200, AllianceModeShardsHard = 200,
        AllianceModeShardsInsane = 200;

    FIELDS(StoryModeShardsEasy, EventModeShardsEasy, StoryModeShardsMedium, EventModeShardsMedium, StoryModeShardsHard,
           EventModeShardsHard, StoryModeShardsInsane, EventModeShardsInsane, AllianceModeShardsEasy,
           AllianceModeShardsMedium, AllianceModeShardsHard, AllianceModeShardsInsane)
};

struct TUTORIAL_DATA {
    TUTORIAL_DATA();

    eCharacterNames TutorialChar_1;
    eRarity Tutorial_CharRarity_1{};
    eCharacterNames TutorialChar_2_1, TutorialChar_2_2;
    eRarity Tutorial_CharRarity_2{};
    bool useSurpriseFightFTUE = false;
    eCharacterNames SurpriseFightFTUEChar;
    eRarity SurpriseFightFTUERarity;
    eCurrency Tutorial_CostType = eCurrency::Gold;
    int Tutorial_CostAmt = 50;
    eCurrency Tutorial_CostType2 = eCurrency::None;
    int Tutorial_CostAmt2 = 0;
    eArenaType FTUE_FIGHT1_ARENA{-1}, FTUE_FIGHT2_ARENA{-1}, FTUE_FIGHT3_ARENA{-1};  // -1 means the map's own arena
    bool GiveRandomFTUECharacter = false;
    std::vector<eCharacterNames> FTUERandomCharList;

    FIELDS(TutorialChar_1, Tutorial_CharRarity_1, TutorialChar_2_1, TutorialChar_2_2, Tutorial_CharRarity_2,
           useSurpriseFightFTUE, SurpriseFightFTUEChar, SurpriseFightFTUERarity, Tutorial_CostType, Tutorial_CostAmt,
           Tutorial_CostType2, Tutorial_CostAmt2, FTUE_FIGHT1_ARENA, FTUE_FIGHT2_ARENA, FTUE_FIGHT3_ARENA,
           GiveRandomFTUECharacter, FTUERandomCharList)
};
