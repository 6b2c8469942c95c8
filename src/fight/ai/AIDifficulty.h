#pragma once
#include "types/GameTypes.h"

class Contender;
struct EPISODE_AI_CONFIG;
enum class eRarity : int;

// How hard the AI fights, as a whole percentage: from the two sides' strength, the player's luck so far in that mode,
// the node and a little chance.
struct AIDifficulty {
    eGameMode mode = eGameMode::NONE;
    int winStreak = 0, losingStreak = 0, adjustedWinLoseCount = 0;  // in this mode
    int nodeDifficulty = 0;                                         // eDifficulty; below 0 for a mode without one
    int storyDifficultyIndex = 0;
    int playerLevel = 1;                         // of the account
    float opponentRating = 0, playerRating = 0;  // of the first robots, class bonus included
    eRarity opponentRarity{}, playerRarity{};
    int classBonus = 0;            // 1: the player's class beats the opponent's, -1: it is beaten
    bool hasStatOverride = false;  // the opponent's strength was set by hand

    int Compute(const EPISODE_AI_CONFIG& config, float aiSetDiff, float synergy) const;  // the way that it has chosen
    // What was set for the opponent from 1 to 99 counts as it is. `synergy`: the share that the player's team takes
    // off.
    int Weighted(const EPISODE_AI_CONFIG& config, float aiSetDiff, float synergy) const;
    int Classic(const EPISODE_AI_CONFIG& config, float aiSetDiff) const;
    // For fights without a past, as the makers' test fight: chance only adds, and a long streak counts for more than
    // its whole weight.
    int Rated(const EPISODE_AI_CONFIG& config, float aiSetDiff) const;

    void SetRobots(const Contender& player, const Contender& opponent);
};
