#pragma once
#include "engine/base/Fields.h"

// How difficult the AI is. `AIDifficulty::Weighted` uses the weights with "New" in their names, and the other formulas
// use those without.
struct EPISODE_AI_CONFIG {
    // How often the player may repeat an attack before the AI tries to block it: `Start` times up to the account level
    // `StartXP`, falling to `End` times from the level `EndXP` on.
    int XPSpamCountStartXP = 3, XPSpamCountStart = 10, XPSpamCountEndXP = 7, XPSpamCountEnd = 2;

    int AIDifficultyAdjustRating = 0;
    bool AIDifficultySetReversal = false;
    float AIDifficultySetReversalMin = 0.5f, AIDifficultySetReversalMax = 0.9f;
    bool AIDifficultySetParry = false;
    float AIDifficultySetParryMin = 0.15f, AIDifficultySetParryMax = 0.9f;
    bool AIDifficultySetBlock = false;
    float AIDifficultySetBlockMin = 0.15f, AIDifficultySetBlockMax = 0.9f;

    bool UseNewAIDifficulty = false;
    int MinCombinedRating = 70, MaxCombinedRating = 225;

    float StoryNewWinRateWeight = 0.1f, StoryNewStreakWeight = 1, StoryNewWinLossWeight = 0;
    int StoryNewMaxStreak = 10, StoryNewMaxWinLossDiff = 0;
    float StoryNewXpLevelWeight = 0.2f, StoryNewRatingDiffWeight = 0.75f, StoryNewOppRatingWeight = 0.25f,
          StoryNewDifficultyWeight = 0.2f, StoryNewStarDiffWeight = 0.1f, StoryNewStarRatingWeight = 0.4f,
          StoryNewAIRandomWeight = 0;

    float EventNewWinRateWeight = 0.2f, EventNewStreakWeight = 1, EventNewWinLossWeight = 0;
    int EventNewMaxStreak = 10, EventNewMaxWinLossDiff = 0;
    float EventNewXpLevelWeight = 0, EventNewRatingDiffWeight = 0.6f, EventNewOppRatingWeight = 0.1f,
          EventNewDifficultyWeight = 0.2f, EventNewStarDiffWeight = 0.4f, EventNewStarRatingWeight = 0.1f,
          EventNewAIRandomWeight = 0.05f;

    float VersusNewWinRateWeight = 0.3f, VersusNewStreakWeight = 0.4f, VersusNewWinLossWeight = 0.6f;
    int VersusNewMaxStreak = 10, VersusNewMaxWinLossDiff = 50;
    float VersusNewXpLevelWeight = 0, VersusNewRatingDiffWeight = 0.6f, VersusNewOppRatingWeight = 0.5f,
          VersusNewDifficultyWeight = 0, VersusNewStarDiffWeight = 0.2f, VersusNewStarRatingWeight = 0.1f,
          VersusNewAIRandomWeight = 0.1f;

    float RivalsNewWinRateWeight = 0.3f, RivalsNewStreakWeight = 0.4f, RivalsNewWinLossWeight = 0.6f;
    int RivalsNewMaxStreak = 10, RivalsNewMaxWinLossDiff = 50;
    float RivalsNewXpLevelWeight = 0, RivalsNewRatingDiffWeight = 0.5f, RivalsNewOppRatingWeight = 0.1f,
          RivalsNewDifficultyWeight = 0, RivalsNewStarDiffWeight = 0.1f, RivalsNewStarRatingWeight = 0.1f,
          RivalsNewAIRandomWeight = 0.1f;

    float AllianceRivalsNewWinRateWeight = 0.3f, AllianceRivalsNewStreakWeight = 0.4f,
          AllianceRivalsNewWinLossWeight = 0.6f;
    int AllianceRivalsNewMaxStreak = 10, AllianceRivalsNewMaxWinLossDiff = 50;
    float AllianceRivalsNewXpLevelWeight = 0, AllianceRivalsNewRatingDiffWeight = 0.5f,
          AllianceRivalsNewOppRatingWeight = 0.1f, AllianceRivalsNewDifficultyWeight = 0,
          AllianceRivalsNewStarDiffWeight = 0.1f, AllianceRivalsNewStarRatingWeight = 0.1f,
          AllianceRivalsNewAIRandomWeight = 0.1f;

    float AllianceEventNewWinRateWeight = 0.3f, AllianceEventNewStreakWeight = 0.4f,
          AllianceEventNewWinLossWeight = 0.6f;
    int AllianceEventNewMaxStreak = 10, AllianceEventNewMaxWinLossDiff = 50;
    float AllianceEventNewXpLevelWeight = 0, AllianceEventNewRatingDiffWeight = 0.5f,
          AllianceEventNewOppRatingWeight = 0.1f, AllianceEventNewDifficultyWeight = 0,
          AllianceEventNewStarDiffWeight = 0.1f, AllianceEventNewStarRatingWeight = 0.1f,
          AllianceEventNewAIRandomWeight = 0.1f;

    int AIBehaviourDifficultyArcLowRange = 10, AIBehaviourDifficultyArcMidRange = 20,
        AIBehaviourDifficultyArcHighRange = 40;

    float WinLossStreakWeight = 0.3f, XpLevelWeight = 0.1f, RatingDiffWeight = 0.2f, OppRatingWeight = 0.25f,
          StarRatingWeight = 0.1f, EpisodeIndexWeight = 0.05f, DifficultyWeight = 0.05f, ClassBonusWeight = 0,
          AIDiffSetWeight = 0, AIRandomWeight = 0;
    int MinWinLossStreak = -6, MaxWinLossStreak = 6, CharRatingDiffMin = 0, CharRatingDiffMax = 250;
    int CharRatingOppMin = 50, CharRatingOppMax = 2000;
    float CharStar1Diff = 0, CharStar2Diff = 0.33f, CharStar3Diff = 0.66f, CharStar4Diff = 1, CharStarHeroDiff = 0.5f,
          CharStar5Diff = 1, CharStar6Diff = 1, CharRisingStarDiff = 0.5f;
    int XPLevelMin = 1, XPLevelMax = 20;

    float EventWinLossStreakWeight = 0.3f, EventXpLevelWeight = 0.1f, EventRatingDiffWeight = 0.2f,
          EventOppRatingWeight = 0.25f, EventStarRatingWeight = 0.1f, EventEpisodeIndexWeight = 0.05f,
          EventDifficultyWeight = 0.05f, EventClassBonusWeight = 0, EventAIDiffSetWeight = 0, EventAIRandomWeight = 0;
    int EventMinWinLossStreak = -1, EventMaxWinLossStreak = 7, EventCharRatingDiffMin = 0, EventCharRatingDiffMax = 250;

    float VersusWinLossStreakWeight = 0.3f, VersusXpLevelWeight = 0.1f, VersusRatingDiffWeight = 0.2f,
          VersusOppRatingWeight = 0.25f, VersusStarRatingWeight = 0.1f, VersusDifficultyWeight = 0.05f,
          VersusClassBonusWeight = 0, VersusAIDiffSetWeight = 0, VersusAIRandomWeight = 0;
    float VersusLastChancePercent = 0;
    int VersusMinWinLossStreak = 0, VersusMaxWinLossStreak = 5, VersusCharRatingDiffMin = 0,
        VersusCharRatingDiffMax = 250;

    float RivalsWinLossStreakWeight = 0.3f, RivalsXpLevelWeight = 0.1f, RivalsRatingDiffWeight = 0.2f,
          RivalsOppRatingWeight = 0.25f, RivalsStarRatingWeight = 0.1f, RivalsDifficultyWeight = 0.05f,
          RivalsClassBonusWeight = 0, RivalsAIDiffSetWeight = 0, RivalsAIRandomWeight = 0;
    int RivalsMinWinLossStreak = 0, RivalsMaxWinLossStreak = 5, RivalsCharRatingDiffMin = 0,
        RivalsCharRatingDiffMax = 250;

    float AllianceWinLossStreakWeight = 0.3f, AllianceXpLevelWeight = 0.1f, AllianceRatingDiffWeight = 0.2f,
          AllianceOppRatingWeight = 0.25f, AllianceStarRatingWeight = 0.1f, AllianceEpisodeIndexWeight = 0.05f,
          AllianceDifficultyWeight = 0.05f, AllianceClassBonusWeight = 0, AllianceAIDiffSetWeight = 0,
          AllianceAIRandomWeight = 0;
    int AllianceMinWinLossStreak = -6, AllianceMaxWinLossStreak = 6, AllianceCharRatingDiffMin = 0,
        AllianceCharRatingDiffMax = 250;

    FIELDS(XPSpamCountStartXP, XPSpamCountStart, XPSpamCountEndXP, XPSpamCountEnd, AIDifficultyAdjustRating,
           AIDifficultySetReversal, AIDifficultySetReversalMin, AIDifficultySetReversalMax, AIDifficultySetParry,
           AIDifficultySetParryMin, AIDifficultySetParryMax, AIDifficultySetBlock, AIDifficultySetBlockMin,
           AIDifficultySetBlockMax, UseNewAIDifficulty, MinCombinedRating, MaxCombinedRating, StoryNewWinRateWeight,
           StoryNewStreakWeight, StoryNewWinLossWeight, StoryNewMaxStreak, StoryNewMaxWinLossDiff,
           StoryNewXpLevelWeight, StoryNewRatingDiffWeight, StoryNewOppRatingWeight, StoryNewDifficultyWeight,
           StoryNewStarDiffWeight, StoryNewStarRatingWeight, StoryNewAIRandomWeight, EventNewWinRateWeight,
           EventNewStreakWeight, EventNewWinLossWeight, EventNewMaxStreak, EventNewMaxWinLossDiff,
           EventNewXpLevelWeight, EventNewRatingDiffWeight, EventNewOppRatingWeight, EventNewDifficultyWeight,
           EventNewStarDiffWeight, EventNewStarRatingWeight, EventNewAIRandomWeight, VersusNewWinRateWeight,
           VersusNewStreakWeight, VersusNewWinLossWeight, VersusNewMaxStreak, VersusNewMaxWinLossDiff,
           VersusNewXpLevelWeight, VersusNewRatingDiffWeight, VersusNewOppRatingWeight, VersusNewDifficultyWeight,
           VersusNewStarDiffWeight, VersusNewStarRatingWeight, VersusNewAIRandomWeight, RivalsNewWinRateWeight,
           RivalsNewStreakWeight, RivalsNewWinLossWeight, RivalsNewMaxStreak, RivalsNewMaxWinLossDiff,
           RivalsNewXpLevelWeight, RivalsNewRatingDiffWeight, RivalsNewOppRatingWeight, RivalsNewDifficultyWeight,
           RivalsNewStarDiffWeight, RivalsNewStarRatingWeight, RivalsNewAIRandomWeight, AllianceRivalsNewWinRateWeight,
           AllianceRivalsNewStreakWeight, AllianceRivalsNewWinLossWeight, AllianceRivalsNewMaxStreak,
           AllianceRivalsNewMaxWinLossDiff, AllianceRivalsNewXpLevelWeight, AllianceRivalsNewRatingDiffWeight,
           AllianceRivalsNewOppRatingWeight, AllianceRivalsNewDifficultyWeight, AllianceRivalsNewStarDiffWeight,
           AllianceRivalsNewStarRatingWeight, AllianceRivalsNewAIRandomWeight, AllianceEventNewWinRateWeight,
           AllianceEventNewStreakWeight, AllianceEventNewWinLossWeight, AllianceEventNewMaxStreak,
           AllianceEventNewMaxWinLossDiff, AllianceEventNewXpLevelWeight, AllianceEventNewRatingDiffWeight,
           AllianceEventNewOppRatingWeight, AllianceEventNewDifficultyWeight, AllianceEventNewStarDiffWeight,
           AllianceEventNewStarRatingWeight, AllianceEventNewAIRandomWeight, AIBehaviourDifficultyArcLowRange,
           AIBehaviourDifficultyArcMidRange, AIBehaviourDifficultyArcHighRange, WinLossStreakWeight, XpLevelWeight,
           RatingDiffWeight, OppRatingWeight, StarRatingWeight, EpisodeIndexWeight, DifficultyWeight, ClassBonusWeight,
           AIDiffSetWeight, AIRandomWeight, MinWinLossStreak, MaxWinLossStreak, CharRatingDiffMin, CharRatingDiffMax,
           CharRatingOppMin, CharRatingOppMax, CharStar1Diff, CharStar2Diff, CharStar3Diff, CharStar4Diff,
           CharStarHeroDiff, CharStar5Diff, CharStar6Diff, CharRisingStarDiff, XPLevelMin, XPLevelMax,
           EventWinLossStreakWeight, EventXpLevelWeight, EventRatingDiffWeight, EventOppRatingWeight,
           EventStarRatingWeight, EventEpisodeIndexWeight, EventDifficultyWeight, EventClassBonusWeight,
           EventAIDiffSetWeight, EventAIRandomWeight, EventMinWinLossStreak, EventMaxWinLossStreak,
           EventCharRatingDiffMin, EventCharRatingDiffMax, VersusWinLossStreakWeight, VersusXpLevelWeight,
           VersusRatingDiffWeight, VersusOppRatingWeight, VersusStarRatingWeight, VersusDifficultyWeight,
           VersusClassBonusWeight, VersusAIDiffSetWeight, VersusAIRandomWeight, VersusLastChancePercent,
           VersusMinWinLossStreak, VersusMaxWinLossStreak, VersusCharRatingDiffMin, VersusCharRatingDiffMax,
           RivalsWinLossStreakWeight, RivalsXpLevelWeight, RivalsRatingDiffWeight, RivalsOppRatingWeight,
           RivalsStarRatingWeight, RivalsDifficultyWeight, RivalsClassBonusWeight, RivalsAIDiffSetWeight,
           RivalsAIRandomWeight, RivalsMinWinLossStreak, RivalsMaxWinLossStreak, RivalsCharRatingDiffMin,
           RivalsCharRatingDiffMax, AllianceWinLossStreakWeight, AllianceXpLevelWeight, AllianceRatingDiffWeight,
           AllianceOppRatingWeight, AllianceStarRatingWeight, AllianceEpisodeIndexWeight, AllianceDifficultyWeight,
           AllianceClassBonusWeight, AllianceAIDiffSetWeight, AllianceAIRandomWeight, AllianceMinWinLossStreak,
           AllianceMaxWinLossStreak, AllianceCharRatingDiffMin, AllianceCharRatingDiffMax)
};
