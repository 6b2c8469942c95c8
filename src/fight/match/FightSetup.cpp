#include "fight/match/FightSetup.h"

#include <optional>

#include "app/GameManager.h"
#include "economy/XpLevels.h"
#include "engine/scene/Loop.h"
#include "fight/FightTypes.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeNode.h"
#include "progression/FightBase.h"
#include "progression/NodeFight.h"
#include "progression/OpponentData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "save/PlayerData.h"
#include "save/PlayerProgressionData.h"

namespace {

std::unique_ptr<const FightSetup> given;
const bool setupResets = (engine::OnReset([] { given.reset(); }), true);

void ReadNode(const GameManager& game, FightSetup& setup) {
    const EpisodeNode& node = *game.m_episodeNode;
    setup.isFightNode = node.HasFight();
    if (node.GetUserChosenEnhancementValid()) setup.enhancement = Make<EnhancementData>(node.m_UserChosenEnhancement);
    else if (node.GetEnhancementValid()) setup.enhancement = Make<EnhancementData>(node.GetEnhancement());
    std::size_t index = std::size_t(game.m_currentFightIndex);
    if (index >= node.m_nodeFightList.size()) return;
    const NodeFight& fight = *node.m_nodeFightList[index];
    setup.smartness = fight.smartnessBehavior;
    if (!fight.m_opponentList.empty()) setup.aiDifficulty = fight.m_opponentList[0]->m_aiDifficulty;
}

void ReadPlayer(GameManager& game, FightSetup& setup) {
    if (const PlayerData* player = PlayerData::Instance; player && player->m_XpLevels)
        setup.playerLevel = player->m_XpLevels->m_CurrentXpLevel;
    PlayerProgressionData* progress = PlayerProgressionData::Instance;
    if (!progress) return;
    if (auto story = progress->GetStoryModeData(game.StoryModeMgr().m_storyIndex))
        setup.seasonIndex = story->m_currentSeasonIndex;
}

FightSetup Read(GameManager& game) {
    FightSetup setup;
    setup.mode = game.m_gameMode;
    if (game.m_currentFight) {
        setup.fightType = game.m_currentFight->m_fightType;
        setup.matchType = game.m_currentFight->m_matchType;
    }
    if (game.m_currentEpisode) setup.arena = game.m_currentEpisode->m_arenaType;
    if (game.m_episodeNode) ReadNode(game, setup);
    ReadPlayer(game, setup);
    setup.nodeDifficulty = game.GetDifficulty();
    setup.nodeIndex = game.GetNodeIndex();
    return setup;
}

}  // namespace

void FightSetup::Set(const FightSetup* setup) {
    given.reset();
    if (setup) given = std::make_unique<FightSetup>(*setup);
}

FightSetup FightSetup::Current() {
    if (given) return *given;
    GameManager* game = GameManager::Instance.Get();
    return game ? Read(*game) : FightSetup();
}

int FightSetup::ComputeAIDifficulty(float synergy) const {
    GameManager* game = given ? nullptr : GameManager::Instance.Get();
    return game ? game->CalculateAIDifficulty(float(aiDifficulty), synergy) : aiDifficulty;
}

bool FightSetup::Enhances(eRobotType side) const {
    if (!enhancement) return false;
    eEnhancementPlayer wanted = side == eRobotType::USER_ROBOT ? eEnhancementPlayer::PLAYER : eEnhancementPlayer::AI;
    return enhancement->playerType == eEnhancementPlayer::BOTH || enhancement->playerType == wanted;
}
