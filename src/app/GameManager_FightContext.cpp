#include "app/GameManager.h"
#include "config/GameVariables.h"
#include "fight/CharacterState.h"
#include "progression/EpisodeData.h"
#include "progression/FightBase.h"
#include "progression/SeasonData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "save/PlayerProgressionData.h"

// Questions about the fight that is being prepared or played.

namespace {

// The difficulty that an episode's one stands for; it may name another than its place in the list.
int TargetOf(const EpisodeData* episode, int index) {
    if (!episode || index < 0 || std::size_t(index) >= episode->m_difficulty.size()) return -1;
    eDifficulty target = episode->GetDifficulty(index).m_targetDifficulty;
    return IsDefined(target) ? Number(target) : index;
}
int TargetOf(const Ptr<EventData>& event) {
    return event ? TargetOf(event->m_episodeData.Get(), event->m_currentDifficultyIndex) : -1;
}

Ptr<StoryModeProgressionData> StoryOf(const GameManager& game) {
    return game.ProgressionData().GetStoryModeData(game.StoryModeMgr().m_storyIndex);
}

}  // namespace

int GameManager::GetDifficulty() const {
    switch (m_gameMode) {
        case eGameMode::STORY_MODE:
            if (auto story = StoryOf(*this)) return TargetOf(m_currentEpisode.Get(), story->m_currentDifficultyIndex);
            return -1;
        case eGameMode::PVE_EVENT:
            return TargetOf(EventManager().currentEvent);
        case eGameMode::ALLIANCE_EVENT:
            return TargetOf(m_AllianceEvent);
        case eGameMode::PVP_DEFENSE:
        case eGameMode::PVP_RIVAL:
            return 0;
        default:
            return -1;
    }
}

int GameManager::GetNodeIndex() const {
    switch (m_gameMode) {
        case eGameMode::STORY_MODE:
            if (auto story = StoryOf(*this)) return story->m_currentNodeIndex;
            return -1;
        case eGameMode::PVE_EVENT:
            return m_PvEEvent ? m_PvEEvent->m_currentNodeIndex : -1;
        case eGameMode::ALLIANCE_EVENT:
            return m_AllianceEvent ? m_AllianceEvent->m_currentNodeIndex : -1;
        default:
            return -1;
    }
}

bool GameManager::isThisTitelMatch() const {
    eFightType type = m_currentFight ? m_currentFight->m_fightType : eFightType::NONE;
    return type == eFightType::FIGHT_1v1_TITLE || type == eFightType::FIGHT_TAG_TITLE ||
           type == eFightType::FIGHT_3v3_TAG_TITLE;
}

float GameManager::GetSpecialMoveDamageMultiplier(CharacterState state) {
    const SPECIAL_MOVE_CONFIG& config = GameVariables::Instance().m_SpecialMoveConfig;
    switch (state) {
        case CharacterState::SpecialMove1:
            return config.SP1_Damage_Multiplier;
        case CharacterState::SpecialMove2:
            return config.SP2_Damage_Multiplier;
        case CharacterState::SpecialMove3:
            return config.SP3_Damage_Multiplier;
        default:
            return 1;
    }
}
