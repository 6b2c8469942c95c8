#include "app/GameManager.h"
#include "characters/CharacterDetails.h"
#include "config/GameVariables.h"
#include "economy/XpLevels.h"
#include "fight/CharacterState.h"
#include "fight/match/FightSetup.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeNode.h"
#include "progression/FightBase.h"
#include "progression/MapPosition.h"
#include "progression/MapProgress.h"
#include "progression/NodeFight.h"
#include "progression/OpponentData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "save/PlayerData.h"
#include "save/PlayerProgressionData.h"

namespace {

void ReadNode(const EpisodeNode& node, std::size_t index, FightSetup& setup) {
    setup.isFightNode = node.HasFight();
    if (node.GetUserChosenEnhancementValid()) setup.enhancement = Make<EnhancementData>(node.m_UserChosenEnhancement);
    else if (node.GetEnhancementValid()) setup.enhancement = Make<EnhancementData>(node.GetEnhancement());
    if (index >= node.m_nodeFightList.size()) return;
    const NodeFight& fight = *node.m_nodeFightList[index];
    setup.smartness = fight.smartnessBehavior;
    if (!fight.m_opponentList.empty()) setup.aiDifficulty = fight.m_opponentList[0]->m_aiDifficulty;
}

}  // namespace

FightSetup GameManager::SetupOfFight(const std::vector<Ptr<CharacterDetails>>& squad) const {
    FightSetup setup;
    setup.mode = m_gameMode;
    setup.fightType = m_currentFight->m_fightType;
    setup.matchType = m_currentFight->m_matchType;
    setup.arena = m_currentEpisode->m_arenaType;
    ReadNode(*m_episodeNode, std::size_t(m_currentFightIndex), setup);
    if (!squad.empty()) setup.fitted = FitDifficulty(*squad[0]);
    if (auto& levels = PlayerData::Instance->m_XpLevels) setup.playerLevel = levels->m_CurrentXpLevel;
    if (auto story = PlayerProgressionData::Instance->GetStoryModeData(StoryModeMgr().m_storyIndex))
        setup.seasonIndex = story->m_currentSeasonIndex;
    setup.nodeDifficulty = GetDifficulty();
    setup.nodeIndex = GetNodeIndex();
    return setup;
}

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
