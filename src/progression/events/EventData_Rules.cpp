
#include "config/GameVariables.h"
#include "core/MatchTypes.h"
#include "core/ShowTypes.h"
#include "player/PlayerTeamSystem.h"
#include "player/items/RwdData.h"
#include "progression/EpisodeData.h"
#include "progression/events/EventData.h"
#include "progression/events/ModeData.h"

int EventData::GetEventReplayMax(eDifficulty difficulty) const {
    if (!EnableDifficultyScaling && !CanReplay) return 0;
    const GameVariables& rules = GameVariables::Instance();
    auto limit = [difficulty](const auto& config) {
        switch (difficulty) {
            case eDifficulty::EASY:
                return config.EasyReplayMax;
            case eDifficulty::MEDIUM:
                return config.MediumReplayMax;
            case eDifficulty::HARD:
                return config.HardReplayMax;
            default:
                return config.InsaneReplayMax;
        }
    };
    return mode == eGameMode::ALLIANCE_EVENT ? limit(rules.m_AllianceEvtScoreConfig) : limit(rules.PvEModeConfig);
}

PVP_TAG_MULTIPLIERS EventData::GetMutiplierforTag(int winStreak, const EventData* event, int isDeathSquad) {
    PVP_TAG_MULTIPLIERS row;
    row.Winsteak = winStreak;
    if (!event) return row;
    const GameVariables& rules = GameVariables::Instance();
    const PVP_TAG_CONFIG& config = event->IsSponsored()           ? rules.m_PVP_Tag_Config_Brisko
                                   : event->m_TagPlayerCount == 3 ? rules.m_PvP_Tag_Config_3v3
                                                                  : rules.m_PvP_Tag_Config;
    if (isDeathSquad == 1) return config.DeathSquadMultiplierTable.empty() ? row : config.DeathSquadMultiplierTable[0];
    for (const PVP_TAG_MULTIPLIERS& candidate : config.TagMultiplerTable)
        if (candidate.Winsteak <= winStreak) row = candidate;
    return row;
}

static void OverrideRewards(std::vector<RewardItem>& list, const PlayerTeamSystem& teams, GachaType type) {
    teams.OverrideFightRewardsForPvP_Event(list);
    PlayerTeamSystem::Override_RwdDataList(list, type);
}

void EventData::OverrideRewardsForPvE_SelectEvent(const PlayerTeamSystem& teams, GachaType type) {
    if (!m_isTeamSelect || teams.GetMySelectedShowType() == eShowType::NONE) return;
    if (modeData) modeData->ConvertEventTo(teams);
    for (EventBoardRole& role : boards)
        for (auto& reward : role.rewards) OverrideRewards(reward->rewards, teams, type);
}

void EventData::OverrideRewardsOfMap(const PlayerTeamSystem& teams, GachaType type) {
    if (!m_isTeamSelect || !m_episodeData || teams.GetMySelectedShowType() == eShowType::NONE) return;
    for (EpisodeDifficulty& difficulty : m_episodeData->m_difficulty)
        for (Reward* reward : {&difficulty.m_difficultyReward, &difficulty.m_completionReward})
            OverrideRewards(reward->m_ItemList, teams, type);
}
