#include "app/GameManager.h"
#include "config/GameVariables.h"
#include "fight/CharacterState.h"
#include "progression/EpisodeData.h"
#include "progression/FightBase.h"
#include "progression/MapPosition.h"
#include "progression/MapProgress.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"

// Questions about the fight that is being prepared or played.

Ptr<EventData> GameManager::CurrentEvent() const { return m_eventManager ? m_eventManager->currentEvent : nullptr; }

// The difficulty whose rewards and strength count; the map's one may name another than its place in the list.
int GameManager::GetDifficulty() const {
    if (m_gameMode == eGameMode::PVP_DEFENSE || m_gameMode == eGameMode::PVP_RIVAL) return 0;
    const MapProgress* progress = MapPosition::Progress();
    int index = progress ? progress->m_currentDifficultyIndex : -1;
    auto episode = progress ? progress->GetCurrentEpisode() : Ptr<EpisodeData>();
    if (!episode || index < 0 || std::size_t(index) >= episode->m_difficulty.size()) return -1;
    eDifficulty target = episode->GetDifficulty(index).m_targetDifficulty;
    return IsDefined(target) ? Number(target) : index;
}

int GameManager::GetNodeIndex() const {
    const MapProgress* progress = MapPosition::Progress();
    return progress ? progress->m_currentNodeIndex : -1;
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
