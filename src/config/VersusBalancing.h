#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "core/Currency.h"
#include "engine/base/Fields.h"

enum class eAiBalanceInfo : int;

// A robot's cooldown after a versus fight, and the price for skipping it.
struct CoolDownCost {
    int CooldownTime = 240;  // seconds; only used without `useCoolDownScaling`
    eCurrency CooldownCostType = eCurrency::Gold;
    float CooldownCostAmountPerMinute = 0.5f;

    FIELDS(CooldownTime, CooldownCostType, CooldownCostAmountPerMinute)
};

// The cooldown grows with the player's level, from the minimum to the maximum. If `useCoolDownScaling` is off, the
// value for the robot's rarity counts instead.
struct PVP_CONFIG {
    bool useCoolDownScaling = true;
    float CoolDownTimeMin = 300, CoolDownTimeMax = 7200, CoolDownXPMin = 5, CoolDownXPMax = 20;
    CoolDownCost coolDownCost1Star, coolDownCost2Star, coolDownCost3Star, coolDownCost4Star, coolDownCostHero,
        coolDownCost5Star, coolDownCost6Star, coolDownCostRisingStar;
    float SeasonPassCoolDownFactor = 0.75f;

    FIELDS(useCoolDownScaling, CoolDownTimeMin, CoolDownTimeMax, CoolDownXPMin, CoolDownXPMax, coolDownCost1Star,
           coolDownCost2Star, coolDownCost3Star, coolDownCost4Star, coolDownCostHero, coolDownCost5Star,
           coolDownCost6Star, coolDownCostRisingStar, SeasonPassCoolDownFactor)
};

// BaseShards, ShardsMin and ShardsMax have no effect, here and in the other modes.
struct PVP_1v1_CONFIG {
    eCurrency FindCostType = eCurrency::Cash;
    int FindCostAmount = 10;
    eCurrency ReMatchCostType = eCurrency::Gold;
    int ReMatchCostAmount = 1, BaseRespectPoints = 100, BaseShards = 125;
    float MinRating = -50, MaxRating = 50, PointsMin = -50, PointsMax = 50, ShardsMin = -25, ShardsMax = 25,
          BotsRatingvariation = 0.1f, PlayerMatchMakingVariations = 0.1f;
    std::string ModeBgImageNameOrURL;

    FIELDS(FindCostType, FindCostAmount, ReMatchCostType, ReMatchCostAmount, BaseRespectPoints, BaseShards, MinRating,
           MaxRating, PointsMin, PointsMax, ShardsMin, ShardsMax, BotsRatingvariation, PlayerMatchMakingVariations,
           ModeBgImageNameOrURL)
};

struct PVP_TAG_MULTIPLIERS {
    int Winsteak = 0;
    float Multiplier = 1, MinRange = -0.1f, MaxRange = 0.1f;
    eAiBalanceInfo AIBehaviour{};
    int AIDifficulty = 0;

    FIELDS(Winsteak, Multiplier, MinRange, MaxRange, AIBehaviour, AIDifficulty)
};

struct PVP_TAG_CONFIG {
    eCurrency FindCostType = eCurrency::Cash;
    int FindCostAmount = 10;
    eCurrency ReMatchCostType = eCurrency::Gold;
    int ReMatchCostAmount = 2, BaseRespectPoints = 100, BaseShards = 125;
    float MinRating = -50, MaxRating = 50, PointsMin = -50, PointsMax = 50, ShardsMin = -25, ShardsMax = 25;
    int RankRwdExpiryTimerinMin = 4320;
    std::vector<int> WinStreakThresholds_S;
    std::vector<float> VsRatingThresholds_L;
    std::vector<PVP_TAG_MULTIPLIERS> TagMultiplerTable, DeathSquadMultiplierTable;

    FIELDS(FindCostType, FindCostAmount, ReMatchCostType, ReMatchCostAmount, BaseRespectPoints, BaseShards, MinRating,
           MaxRating, PointsMin, PointsMax, ShardsMin, ShardsMax, RankRwdExpiryTimerinMin, WinStreakThresholds_S,
           VsRatingThresholds_L, TagMultiplerTable, DeathSquadMultiplierTable)
};

struct PVP_RIVALS_CONFIG {
    eCurrency FindCostType = eCurrency::Cash;
    int FindCostAmount = 10;
    eCurrency ReMatchCostType = eCurrency::Gold;
    int ReMatchCostAmount = 3, BaseRespectPoints = 100, BaseShards = 125;
    float MinRating = -50, MaxRating = 50, PointsMin = -50, PointsMax = 50, ShardsMin = -25, ShardsMax = 25,
          BotsRatingvariation = 0.1f, PlayerMatchMakingVariations = 0.1f;
    int NodeTraversalCost = 1;
    std::string ModeBgImageNameOrURL;
    int LevelRequirement = 5;

    FIELDS(FindCostType, FindCostAmount, ReMatchCostType, ReMatchCostAmount, BaseRespectPoints, BaseShards, MinRating,
           MaxRating, PointsMin, PointsMax, ShardsMin, ShardsMax, BotsRatingvariation, PlayerMatchMakingVariations,
           NodeTraversalCost, ModeBgImageNameOrURL, LevelRequirement)
};

// The income from the player's defence team, by rarity.
struct VERSUS_SQUAD {
    std::int64_t CoinGenerationRateSec = 60, ClaimCoinsTimeSec = 18000;
    int CoinMin1Star = 4, CoinMax1Star = 20, RatingMin1Star = 50, RatingMax1Star = 250, CoinMin2Star = 9,
        CoinMax2Star = 49, RatingMin2Star = 100, RatingMax2Star = 500, CoinMin3Star = 24, CoinMax3Star = 179,
        RatingMin3Star = 200, RatingMax3Star = 1500, CoinMin4Star = 56, CoinMax4Star = 419, RatingMin4Star = 400,
        RatingMax4Star = 3000, CoinMinHero = 16, CoinMaxHero = 247, RatingMinHero = 150, RatingMaxHero = 2250;

    FIELDS(CoinGenerationRateSec, ClaimCoinsTimeSec, CoinMin1Star, CoinMax1Star, RatingMin1Star, RatingMax1Star,
           CoinMin2Star, CoinMax2Star, RatingMin2Star, RatingMax2Star, CoinMin3Star, CoinMax3Star, RatingMin3Star,
           RatingMax3Star, CoinMin4Star, CoinMax4Star, RatingMin4Star, RatingMax4Star, CoinMinHero, CoinMaxHero,
           RatingMinHero, RatingMaxHero)
};
