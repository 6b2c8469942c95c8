#include "progression/mapfight/MapPlace.h"

#include <algorithm>

#include "core/GameTypes.h"
#include "core/MatchTypes.h"
#include "player/PlayerData.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeNode.h"
#include "progression/EpisodeProgressionData.h"
#include "progression/MapPosition.h"
#include "progression/MapProgress.h"
#include "progression/NodeFight.h"
#include "progression/PlayedMap.h"
#include "progression/events/EventData.h"

MapPlace::MapPlace() : MapPlace(PlayedMap::Progress()) {}

MapPlace::MapPlace(MapProgress* progress) : progress_(progress) {
    node_ = progress_ ? progress_->GetCurrentNode() : nullptr;
}

KnownNode MapPlace::Known() const { return {progress_->GetCurrentEpisode(), node_}; }

FightCount MapPlace::Fights() const {
    const auto* record = node_ ? progress_->GetDifficultyData() : nullptr;
    if (!record) return {};
    return record->CountFights(progress_->GetCurrentEpisode()->GetDifficulty(progress_->m_currentDifficultyIndex));
}

bool MapPlace::IsPlayersOwn() const {
    return progress_ && (progress_->Mode() == eGameMode::STORY_MODE || progress_->Mode() == eGameMode::PVE_EVENT);
}

bool MapPlace::IsShared() const {
    const eGameMode mode = progress_ ? progress_->Mode() : eGameMode::NONE;
    const auto& event = MapPosition::Current().m_AllianceEvent;
    return mode == eGameMode::ALLIANCE_WAR || mode == eGameMode::ALLIANCE_DEFENSE ||
           (mode == eGameMode::ALLIANCE_EVENT && event && event->IsAllianceEventSet());
}

// Entering a map pays for its first fight. So at the first node, the state of the whole map counts.
bool MapPlace::IsTriedAgain() const {
    auto* difficulty = progress_->GetDifficultyData();
    return progress_->m_currentNodeIndex == 0 && !IsShared() ? difficulty && difficulty->m_status == eStatus::ACTIVE
                                                             : progress_->GetNodeActive(progress_->m_currentNodeIndex);
}

// The step to the first node costs as much as entering the episode.
int MapPlace::StepCost() const {
    auto episode = progress_->GetCurrentEpisode();
    int difficulty = progress_->m_currentDifficultyIndex, node = progress_->m_currentNodeIndex;
    return std::max(0, node == 0 ? episode->GetEnergyInit(difficulty) : episode->GetEnergy(difficulty, node));
}
// Another try after a defeat is free.
int MapPlace::EnergyCost() const { return node_ && !IsTriedAgain() ? StepCost() : 0; }
bool MapPlace::IsPaid() const { return node_ && IsTriedAgain() && StepCost() > 0; }

std::vector<const EpisodeNode*> MapPlace::OpenNodes() const {
    std::vector<const EpisodeNode*> open;
    if (!node_) return open;
    const auto& nodes = progress_->GetCurrentEpisode()->GetDifficulty(progress_->m_currentDifficultyIndex).Nodes;
    for (std::size_t i = 0; i < nodes.size(); ++i)
        if (progress_->GetNodePlayable(int(i))) open.push_back(nodes[i].Get());
    return open.empty() ? std::vector<const EpisodeNode*>{node_} : open;
}

MapPlace::Robots MapPlace::Opponents() const {
    Robots robots;
    for (const EpisodeNode* node : OpenNodes())
        for (std::size_t i = 0; node->HasFight() && i < node->m_nodeFightList.size(); ++i)
            for (auto& robot : node->m_nodeFightList[i]->GetCharacterDetails()) robots.push_back(robot);
    if (progress_) PlayedMap::TellApart(robots, progress_->Mode());
    return robots;
}

bool MapPlace::IsChoice() const {
    return node_ && node_->m_nodeType == eNodeType::CHOICE_NODE && node_->m_nodeFightList.size() > 1;
}

bool MapPlace::IsReward() const { return node_ && (!node_->HasFight() || node_->m_nodeFightList.empty()); }

bool MapPlace::OffersAdvantage() const {
    return node_ && progress_->MayChooseEnhancement(progress_->m_currentNodeIndex);
}

bool MapPlace::IsBarred() const {
    std::string rule;
    return node_ && !node_->Admits(PlayerData::Instance->AllCharacters(), rule);
}

bool MapPlace::IsFightKnown() const { return bool(node_->m_nodeFightList[0]->m_fight); }

bool MapPlace::HasOwnTeam() const {
    return IsPlayersOwn() && node_ && !IsReward() &&
           node_->m_nodeFightList[0]->m_fightType != eFightType::FIGHT_SURPRISE;
}
bool MapPlace::ProposesTeam() const {
    const bool isForAlliance = progress_ && progress_->Mode() == eGameMode::ALLIANCE_EVENT && !IsShared();
    return HasOwnTeam() || (isForAlliance && node_ && !IsReward());
}
