#include "app/GameManager.h"
#include "characters/CharacterDetails.h"
#include "config/GameVariables.h"
#include "economy/XpLevels.h"
#include "fight/ai/AIDifficulty.h"
#include "fight/match/Fight.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "progression/FightBase.h"
#include "progression/OpponentData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/events/EventCommonData.h"
#include "progression/versus/PvPProgressionData.h"
#include "save/PlayerData.h"
#include "save/PlayerProgressionData.h"

namespace {

// How the player has fared so far in the mode of this fight.
void ReadStreaks(const GameManager& game, AIDifficulty& now) {
    const PlayerProgressionData& progress = *PlayerProgressionData::Instance;
    auto take = [&](int wins, int losses, int adjusted) {
        now.winStreak = wins, now.losingStreak = losses, now.adjustedWinLoseCount = adjusted;
    };
    auto story = progress.GetStoryModeData(game.StoryModeMgr().m_storyIndex);
    if (story) now.storyDifficultyIndex = story->m_currentDifficultyIndex;
    if (now.mode == eGameMode::STORY_MODE && story) take(story->m_currentWinStreak, story->m_currentLosingStreak, 0);
    if (now.mode == eGameMode::PVE_EVENT && progress.m_pveCommonData)
        take(progress.m_pveCommonData->m_pveEventWinStreak, progress.m_pveCommonData->m_pveEventLosingStreak, 0);
    if (!progress.m_PvPProgressionData) return;
    const PvPStatsData& versus = progress.m_PvPProgressionData->m_PvPStatsData;
    if (now.mode == eGameMode::PVP_EVENT)
        take(versus.Winstreak_1v1, versus.LossStreak_1v1, versus.Adj_WinLoseCount_1v1);
    if (now.mode == eGameMode::PVP_RIVAL)
        take(versus.Winstreak_Rivals, versus.LossStreak_Rivals, versus.Adj_WinLoseCount_Rivals);
}

void ReadRobots(const CharacterDetails& player, const CharacterDetails& opponent, AIDifficulty& now) {
    now.playerRating = player.m_CharRatingClassBonus;
    now.opponentRating = opponent.m_CharRatingClassBonus;
    now.playerRarity = player.m_characterRarity;
    now.opponentRarity = opponent.m_characterRarity;
    now.classBonus = CharacterDetails::checkClassBonus(player.m_characterColors, opponent.m_characterColors);
    now.hasStatOverride = opponent.StatOverrideValid();
}

}  // namespace

AIDifficulty GameManager::FitDifficulty(const CharacterDetails& fighter) const {
    AIDifficulty now;
    now.mode = m_gameMode;
    now.nodeDifficulty = GetDifficulty();
    if (PlayerData::Instance->m_XpLevels) now.playerLevel = PlayerData::Instance->m_XpLevels->m_CurrentXpLevel;
    ReadStreaks(*this, now);
    ReadRobots(fighter, *m_currentFight->m_oppList.at(0)->m_characterDetails, now);
    return now;
}

int GameManager::CalculateAIDifficulty(float aiSetDiff, float aiDifficultySynergyPercent) {
    const EPISODE_AI_CONFIG& config = GameVariables::Instance().StoryModeConfig.AIConfig;
    const CharacterDetails& fighter = *Fight::Current().teams.PlayerTagTeam()->GetPlayerDetails(0);
    return FitDifficulty(fighter).Compute(config, aiSetDiff, aiDifficultySynergyPercent);
}
