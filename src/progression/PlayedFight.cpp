#include "progression/PlayedFight.h"

#include <optional>

#include "core/PerRun.h"
#include "engine/base/Random.h"
#include "fight/fighter/Contender.h"
#include "fight/match/Fight.h"
#include "fight/match/FightForm.h"
#include "fight/match/FightRules.h"
#include "fight/match/FightSetup.h"
#include "player/PlayerData.h"
#include "player/items/BeltBonus.h"
#include "player/items/XpLevels.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeNode.h"
#include "progression/FightBase.h"
#include "progression/MapPosition.h"
#include "progression/MapProgress.h"
#include "progression/NodeFight.h"
#include "progression/OpponentData.h"
#include "progression/PlayedMap.h"
#include "progression/PlayerProgressionData.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/events/EventCommonData.h"
#include "progression/events/EventData.h"
#include "progression/versus/PvPProgressionData.h"
#include "progression/versus/VersusBout.h"
#include "robots/CharacterDetails.h"

namespace {

void ReadStreaks(AIDifficulty& now) {
    const PlayerProgressionData& progress = *PlayerProgressionData::Instance;
    auto take = [&](int wins, int losses, int adjusted) {
        now.winStreak = wins, now.losingStreak = losses, now.adjustedWinLoseCount = adjusted;
    };
    const StoryModeProgressionData* story = StoryModeProgressionData::Current();
    if (story) now.storyDifficultyIndex = story->m_currentDifficultyIndex;
    if (now.mode == eGameMode::STORY_MODE && story) take(story->m_currentWinStreak, story->m_currentLosingStreak, 0);
    if (now.mode == eGameMode::PVE_EVENT && progress.m_pveCommonData)
        take(progress.m_pveCommonData->m_pveEventWinStreak, progress.m_pveCommonData->m_pveEventLosingStreak, 0);
    if (!progress.m_PvPProgressionData) return;
    const PvPStatsData& versus = progress.m_PvPProgressionData->m_PvPStatsData;
    if (const VersusBout& bout = VersusBout::Current();
        now.mode == eGameMode::PVP_EVENT && bout.mode == eVersusMode::TAG && bout.event)
        take(progress.m_PvPProgressionData->m_EventSpecificDataHandler.Of(*bout.event).m_Winsteak, 0, 0);
    else if (now.mode == eGameMode::PVP_EVENT)
        take(versus.Winstreak_1v1, versus.LossStreak_1v1, versus.Adj_WinLoseCount_1v1);
    if (now.mode == eGameMode::PVP_RIVAL)
        take(versus.Winstreak_Rivals, versus.LossStreak_Rivals, versus.Adj_WinLoseCount_Rivals);
}

void ReadNode(const EpisodeNode& node, FightSetup& setup) {
    setup.isFightNode = node.HasFight();
    if (node.GetUserChosenEnhancementValid()) setup.enhancement = Make<EnhancementData>(node.m_UserChosenEnhancement);
    else if (node.GetEnhancementValid()) setup.enhancement = Make<EnhancementData>(node.GetEnhancement());
}

// The arena of the player's latest fight. Automatic fights don't count.
std::optional<eArenaType> LastArena() {
    static PerRun<std::optional<eArenaType>> arena;
    const Fight& last = Fight::Current();
    if (last.IsInRing() && !last.isByItself) arena = last.setup.arena;
    return arena;
}

FightSetup SetupAt(const MapPosition& place) {
    FightSetup setup;
    setup.mode = place.m_gameMode;
    setup.fightType = place.m_currentFight->m_fightType;
    setup.matchType = place.m_currentFight->m_matchType;
    setup.arena = place.arena != eArenaType::NONE ? place.arena : place.m_currentEpisode->m_arenaType;
    setup.show = place.m_currentEpisode->m_showType;
    setup.isArenaNew = LastArena() != setup.arena;
    ReadNode(*place.m_episodeNode, setup);
    if (const NodeFight* fight = PlayedMap::NodesFight()) {
        setup.smartness = fight->smartnessBehavior;
        if (!fight->m_opponentList.empty()) setup.aiDifficulty = fight->m_opponentList[0]->m_aiDifficulty;
        // Ring fights may have a range from which the difficulty is drawn; 100 to 100 means none. Versus fights have
        // none.
        int least = int(fight->m_aiDiffPercentageMin), most = int(fight->m_aiDiffPercentageMax);
        bool hasRange =
            least < 100 && setup.mode != eGameMode::PVP_EVENT && !FightRules::Of(setup.matchType)->FallsAtZero();
        if (hasRange) setup.aiDifficulty = Random::Game.Range(least, most);
    }
    setup.isByPoints = VersusBout::IsByPoints();
    setup.isDefence = setup.IsTitleFight() && PlayerData::Instance->m_activeBeltBonusList->HasValidBelt(setup.mode);
    if (auto& levels = PlayerData::Instance->m_XpLevels) setup.playerLevel = levels->m_CurrentXpLevel;
    if (const auto* story = StoryModeProgressionData::Current()) setup.seasonIndex = story->m_currentSeasonIndex;
    setup.nodeDifficulty = PlayedMap::GetDifficulty();
    if (const MapProgress* progress = PlayedMap::Progress()) setup.nodeIndex = progress->m_currentNodeIndex;
    if (auto episode = PlayedMap::Episode())
        setup.isLastNode = episode->GetDifficulty(PlayedMap::DifficultyIndex())
                               .IsLastNode(PlayedMap::NodeIndex(), episode->m_IsBranchNode);
    return setup;
}

using Contenders = std::vector<Ptr<Contender>>;

// Both teams, with all boosts and bonuses.
std::pair<Contenders, Contenders> BothSides(const RobotTeam& own, const RobotTeam& others) {
    const bool isSingle = FightForm::GetFightSingle(MapPosition::Current().m_currentFight->m_fightType);
    const CharacterDetails *first = isSingle && !own.empty() ? own[0].Get() : nullptr,
                           *other = isSingle && !others.empty() ? others[0].Get() : nullptr;
    std::pair<Contenders, Contenders> sides;
    for (auto& robot : own) sides.first.push_back(Make<Contender>(robot, PlayedMap::StatsOfOwn(*robot, other)));
    for (auto& robot : others) sides.second.push_back(Make<Contender>(robot, PlayedMap::StatsOfOther(*robot, first)));
    return sides;
}

}  // namespace

void PlayedFight::Prepare(const std::vector<Ptr<CharacterDetails>>& robots) {
    FightSetup setup = SetupAt(MapPosition::Current());
    const auto [own, opponents] = BothSides(robots, MapPosition::Current().m_currentFight->GetAllOpponents());
    if (!robots.empty()) {
        setup.fitted = {.mode = setup.mode, .nodeDifficulty = setup.nodeDifficulty, .playerLevel = setup.playerLevel};
        ReadStreaks(*setup.fitted);
        setup.fitted->SetRobots(*own[0], *opponents.at(0));
    }
    MapPosition::Current().fighters.clear();
    for (auto& robot : robots) MapPosition::Current().fighters.push_back(robot->Info());
    Fight::Prepare(setup, own, opponents);
}
