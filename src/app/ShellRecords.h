#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "app/GameTypes.h"
#include "engine/base/Enum.h"
#include "engine/base/Fields.h"
#include "progression/MatchTypes.h"

// Small records in the form of their files, each filled from a configuration and read by the part that it is for.

// --- shards at most, by mode
struct SECONDARY_PROGRESSION_DATA {
    int StoryModeMaxShards = 0, PvEEventMaxShards = 0, PvPMaxShards = 0, AllianceMaxShards = 0,
        PvPSingleFightShards = 15;
    FIELDS(StoryModeMaxShards, PvEEventMaxShards, PvPMaxShards, AllianceMaxShards, PvPSingleFightShards)
};

// --- tips of the loading screen: how many there are for each mode
struct TipsAttributes {
    MEMBER_ENUM(eTipsType, GENERAL, STORY_MODE, PVE_EVENT, PVP_DEFENSE, PVP_EVENT, ALLIANCE)
    eTipsType type = eTipsType::GENERAL;
    int numberOfTips = 0;
    FIELDS(type, numberOfTips)
};

// --- gifts in an alliance
struct DonorConfig {
    std::array<int, 3> DonorFilter{};
    int MaxGifts = -1, DayLengthInSeconds = 86400;
    FIELDS(DonorFilter, MaxGifts, DayLengthInSeconds)
};
struct DonorReward {
    std::int64_t XPEarned = 0, LoyaltyEarned = 0;
    FIELDS(XPEarned, LoyaltyEarned)
};
struct VEXAAllianceStats {
    int allianceRating = 0, allianceLoyalty = 0, allianceShards = 0, matchesWon = 0, matchesPlayed = 0,
        donationsPerWeek = 0;
    FIELDS(allianceRating, allianceLoyalty, allianceShards, matchesWon, matchesPlayed, donationsPerWeek)
};

// --- holders that services of the phone filled. Nothing here uses them; files and peers may name them.
struct PersistentData {
    int CurrentAdventure = -1, CurrentMission = -1, CurrentScenario = -1;
    eDifficulty CurrentDifficulty{};
    eGameMode CurrentGameMode = eGameMode::NONE;
    FIELDS(CurrentAdventure, CurrentMission, CurrentScenario, CurrentDifficulty, CurrentGameMode)
};
// An option of a lobby: one of its values counts, by its type.
struct NetworkUserData {
    std::string variableName;
    int variableType = 0;
    float floatValue = 0;
    int intValue = 0;
    std::string stringValue;
    bool boolValue = false;
    int variableUpdateType = 0, matchMakingFilterType = 0;
    FIELDS(variableName, variableType, floatValue, intValue, stringValue, boolValue, variableUpdateType,
           matchMakingFilterType)
    NetworkUserData Clone() const { return *this; }
};
struct GameCenter {
    bool m_isStart = true, m_authenticated = false, m_isAchievementLoaded = false;
    int LeaderBoardScore = 0;
    FIELDS(m_isStart, m_authenticated, m_isAchievementLoaded, LeaderBoardScore)
    bool AuthenticatedState() const { return m_authenticated; }
};
