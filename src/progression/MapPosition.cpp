#include "progression/MapPosition.h"

#include <algorithm>

#include "alliance/war/AllianceWarManager.h"
#include "app/GameManager.h"
#include "engine/scene/Loop.h"
#include "progression/EpisodeData.h"
#include "progression/PvEProgressionData.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/versus/PvPRivalProgressionData.h"
#include "save/PlayerProgressionData.h"

MapPosition& MapPosition::Current() {
    static MapPosition position;
    [[maybe_unused]] static const bool once = (engine::OnReset([] { position = {}; }), true);
    return position;
}

void MapPosition::Enter(eGameMode mode, const Ptr<EpisodeData>& episode, EpisodeNode& node, int index, int fight) {
    m_gameMode = mode;
    m_currentEpisode = episode;
    m_episodeNode = &node;
    node.SetFights(index);
    m_currentFightIndex = std::clamp(fight, 0, int(node.m_nodeFightList.size()) - 1);
    m_currentFight = NodesFight()->m_fight;
}

const NodeFight* MapPosition::NodesFight() const {
    auto index = std::size_t(m_currentFightIndex);
    bool isThere = m_episodeNode && index < m_episodeNode->m_nodeFightList.size();
    return isThere ? m_episodeNode->m_nodeFightList[index].Get() : nullptr;
}

static MapProgress* ProgressOf(const Ptr<EventData>& event) { return event ? event->PvEModeData().Get() : nullptr; }

MapProgress* MapPosition::Progress() {
    GameManager* game = GameManager::Instance.Get();
    switch (Mode()) {
        case eGameMode::STORY_MODE:
        case eGameMode::NONE:
            return StoryModeProgressionData::Current();
        case eGameMode::PVE_EVENT:
            return ProgressOf(Current().m_PvEEvent);
        case eGameMode::PVP_RIVAL:
            return PlayerProgressionData::Instance ? PlayerProgressionData::Instance->m_pvpRivalMode.Get() : nullptr;
        case eGameMode::ALLIANCE_EVENT:
            return ProgressOf(Current().m_AllianceEvent);
        case eGameMode::ALLIANCE_WAR:
            return game ? &game->AllianceWarManager().MapData : nullptr;
        case eGameMode::ALLIANCE_DEFENSE:
            return game ? &game->AllianceWarManager().DefenseMap : nullptr;
        default:
            return nullptr;
    }
}

Ptr<EpisodeData> MapPosition::Episode() {
    const MapProgress* progress = Progress();
    return progress ? progress->GetCurrentEpisode() : Current().m_currentEpisode;
}

int MapPosition::DifficultyIndex() {
    const MapProgress* progress = Progress();
    return progress ? std::max(0, progress->m_currentDifficultyIndex) : 0;
}

int MapPosition::GetDifficulty() {
    if (Mode() == eGameMode::PVP_DEFENSE || Mode() == eGameMode::PVP_RIVAL) return 0;
    const MapProgress* progress = Progress();
    auto episode = progress ? progress->GetCurrentEpisode() : Ptr<EpisodeData>();
    int index = progress ? progress->m_currentDifficultyIndex : -1;
    if (!episode || !episode->IsDifficultyValid(index)) return -1;
    return Number(episode->GetDifficulty(index).GetTargetDifficulty(eDifficulty(index)));
}

int MapPosition::NodeIndex() {
    const MapProgress* progress = Progress();
    return progress ? std::max(0, progress->m_currentNodeIndex) : 0;
}

EpisodeNode* MapPosition::NodeAt(int node) {
    auto episode = Episode();
    return episode ? episode->GetNode(DifficultyIndex(), node) : nullptr;
}

const EntryEligibilty* MapPosition::EntryRules() {
    const MapProgress* progress = Progress();
    return progress ? progress->EntryRules() : nullptr;
}

float MapPosition::OpponentMultiplier() {
    const MapProgress* progress = Progress();
    return progress ? progress->OpponentMultiplier() : 1;
}
