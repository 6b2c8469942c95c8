#include "progression/PlayedMap.h"

#include <algorithm>
#include <array>

#include "core/GameTypes.h"
#include "core/MatchTypes.h"
#include "player/PlayerData.h"
#include "player/Team.h"
#include "player/TeamSystem.h"
#include "progression/AllianceMaps.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeProgressionData.h"
#include "progression/FightBase.h"
#include "progression/MapPosition.h"
#include "progression/PvEProgressionData.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/versus/PvPRecords.h"
#include "progression/versus/PvPRivalProgressionData.h"
#include "robots/CharacterDetails.h"
#include "robots/OutfitIds.h"
#include "robots/Outfits.h"

void PlayedMap::Enter(eGameMode mode, const Ptr<EpisodeData>& episode, EpisodeNode& node, int fight) {
    MapPosition& place = MapPosition::Current();
    place.m_gameMode = mode;
    place.isSponsored = false;
    place.m_currentEpisode = episode;
    place.m_episodeNode = &node;
    SetFights(node);
    place.m_currentFightIndex = std::clamp(fight, 0, int(node.m_nodeFightList.size()) - 1);
    place.m_currentFight = NodesFight()->m_fight;
    place.arena = eArenaType::NONE;
}

const NodeFight* PlayedMap::NodesFight() {
    const MapPosition& place = MapPosition::Current();
    auto index = std::size_t(place.m_currentFightIndex);
    bool isThere = place.m_episodeNode && index < place.m_episodeNode->m_nodeFightList.size();
    return isThere ? place.m_episodeNode->m_nodeFightList[index].Get() : nullptr;
}

static MapProgress* ProgressOf(const Ptr<EventData>& event) { return event ? event->PvEModeData().Get() : nullptr; }

MapProgress* PlayedMap::Progress() {
    switch (MapPosition::Mode()) {
        case eGameMode::STORY_MODE:
        case eGameMode::NONE:
            return StoryModeProgressionData::Current();
        case eGameMode::PVE_EVENT:
            return ProgressOf(MapPosition::Current().m_PvEEvent);
        case eGameMode::PVP_RIVAL:
            return PvPRecords::Instance ? PvPRecords::Instance->m_pvpRivalMode.Get() : nullptr;
        case eGameMode::ALLIANCE_EVENT:
            return ProgressOf(MapPosition::Current().m_AllianceEvent);
        case eGameMode::ALLIANCE_WAR:
        case eGameMode::ALLIANCE_DEFENSE:
            return AllianceMaps::OfWar(MapPosition::Mode());
        default:
            return nullptr;
    }
}

PrizeParts PlayedMap::PrizeInParts(const NodeFight& fight) {
    const MapProgress* map = Progress();
    return map ? map->PrizeInParts(fight, map->PartLeft(fight).PaidIfWon())
               : PrizeParts{fight.m_reward.CertainItems(), {}};
}
PrizeParts PlayedMap::PrizeWon(int difficulty) {
    const NodeFight* fight = NodesFight();
    const MapProgress* map = Progress();
    if (!fight || !map) return fight ? PrizeInParts(*fight) : PrizeParts();
    return map->PrizeInParts(*fight, map->TakenPart().PaidIfWon(), difficulty);
}
std::vector<RewardItem> PlayedMap::PrizeWithBelt(const NodeFight& fight) {
    const MapProgress* map = Progress();
    return map ? map->PrizeWithBelt(fight) : fight.m_reward.CertainItems();
}

Ptr<EpisodeData> PlayedMap::Episode() {
    const MapProgress* progress = Progress();
    return progress ? progress->GetCurrentEpisode() : MapPosition::Current().m_currentEpisode;
}

int PlayedMap::DifficultyIndex() {
    const MapProgress* progress = Progress();
    return progress ? std::max(0, progress->m_currentDifficultyIndex) : 0;
}

int PlayedMap::GetDifficulty() {
    if (MapPosition::Mode() == eGameMode::PVP_DEFENSE || MapPosition::Mode() == eGameMode::PVP_RIVAL) return 0;
    const MapProgress* progress = Progress();
    return progress ? progress->TargetDifficulty() : -1;
}

int PlayedMap::NodeIndex() {
    const MapProgress* progress = Progress();
    return progress ? std::max(0, progress->m_currentNodeIndex) : 0;
}

EpisodeNode* PlayedMap::NodeAt(int node) {
    auto episode = Episode();
    return episode ? episode->GetNode(DifficultyIndex(), node) : nullptr;
}

const EntryEligibilty* PlayedMap::EntryRules() {
    const MapProgress* progress = Progress();
    if (const EntryEligibilty* ofMode = progress ? progress->EntryRules() : nullptr) return ofMode;
    auto episode = Episode();
    if (!episode || !episode->IsDifficultyValid(DifficultyIndex())) return nullptr;
    const EntryEligibilty& ofMap = episode->GetDifficulty(DifficultyIndex()).m_EntryEligibilty;
    return EntryEligibilty::Of(&ofMap);
}

bool PlayedMap::IsOver() {
    const MapPosition& place = MapPosition::Current();
    const eGameMode mode = MapPosition::Mode();
    if (const MapProgress* map = Progress(); map && map->IsOver()) return true;
    if (mode != eGameMode::ALLIANCE_EVENT && mode != eGameMode::PVE_EVENT) return false;
    const auto& event = mode == eGameMode::ALLIANCE_EVENT ? place.m_AllianceEvent : place.m_PvEEvent;
    return !event || event->Status() != QV_LeagueStatus::Started;
}

float PlayedMap::OpponentMultiplier() {
    MapProgress* progress = Progress();
    return progress ? progress->OpponentMultiplier() : 1;
}

RobotStats PlayedMap::StatsOfOwn(const CharacterDetails& robot, const CharacterDetails* opponent) {
    const eGameMode mode = MapPosition::Mode();
    const PlayerData* player = PlayerData::Instance;
    return player ? player->m_teamSystem->StatsIn(mode, robot, opponent) : StatsOf(robot, {}, mode, opponent);
}

RobotStats PlayedMap::StatsOfOther(const CharacterDetails& opponent, const CharacterDetails* own) {
    return StatsOf(opponent, MatesOfOther(), MapPosition::Mode(), own);
}
std::vector<Ptr<CharacterDetails>> PlayedMap::MatesOfOther() {
    const auto episode = MapPosition::Mode() == eGameMode::PVP_RIVAL ? Episode() : Ptr<EpisodeData>();
    return episode ? episode->GetAllOpponents(eDifficulty::EASY) : RobotTeam();
}

void PlayedMap::TellApart(const std::vector<Ptr<CharacterDetails>>& opponents, eGameMode mode, const EventData* event) {
    static constexpr std::array dressed{eGameMode::STORY_MODE, eGameMode::PVE_EVENT, eGameMode::ALLIANCE_EVENT,
                                        eGameMode::ALLIANCE_WAR};
    if (!PlayerData::Instance) return;
    if (mode == eGameMode::PVP_RIVAL)
        return CharacterDetails::TellApart(
            opponents, PlayerData::Instance->m_teamSystem->GetTeam(mode)->GetCharacterListForTeam());
    if (!std::ranges::count(dressed, mode)) return;
    if (!event) event = MapPosition::Current().m_PvEEvent.Get();
    const bool isWar = mode == eGameMode::ALLIANCE_WAR,
               isTogether = mode == eGameMode::PVE_EVENT && event && event->IsCoopEventInEvents(),
               isShared = isWar || isTogether || mode == eGameMode::ALLIANCE_EVENT;
    for (const auto& robot : opponents) {
        if (!robot || (isWar && robot->m_eAppliedOutFit != eCharOutFitIDs::None)) continue;
        robot->m_eAppliedOutFit =
            isShared ? Outfits::OtherThan(robot->m_prefabName, eCharOutFitIDs::None) : eCharOutFitIDs::None;
    }
    CharacterDetails::TellApart(opponents, PlayerData::Instance->AllCharacters());
}

static std::vector<const EpisodeNode*> Undefeated(const std::vector<int>& nodes) {
    std::vector<const EpisodeNode*> standing;
    MapProgress* progress = PlayedMap::Progress();
    DifficultyProgressionData* map = progress && !nodes.empty() ? progress->GetDifficultyData() : nullptr;
    for (int id : map ? nodes : std::vector<int>()) {
        const EpisodeNode* node = progress->GetCurrentEpisode()->GetNode(map->m_id, id);
        if (node && map->GetNode(id) && map->GetNode(id)->m_status <= eStatus::ACTIVE) standing.push_back(node);
    }
    return standing;
}
std::vector<const EpisodeNode*> PlayedMap::GetInfluencers(const EpisodeNode& node) {
    return Undefeated(node.m_InfluenceData.m_influencers);
}
std::vector<const EpisodeNode*> PlayedMap::GetInfluenced(const EpisodeNode& node) {
    return Undefeated(node.m_InfluenceData.m_nodesInfluenced);
}

Ptr<DynamicAbilityGroup> PlayedMap::GetAbility(const EpisodeNode& node) {
    if (node.GetAbilityValid()) return node.m_dynamicAbility.m_abilityGroupList.front();
    for (const EpisodeNode* from : GetInfluencers(node))
        if (from->GetAbilityValid()) return from->m_dynamicAbility.m_abilityGroupList.front();
    return {};
}

static void HandleDynamicAbilities(const EpisodeNode& node) {
    auto episode = PlayedMap::Episode();
    bool isKnown = episode && episode->IsDifficultyValid(PlayedMap::DifficultyIndex());
    for (const auto& opponent : node.GetAllOpponentsList()) {
        if (!opponent || !opponent->m_characterDetails) continue;
        auto teach = [&](const DynamicAbility& ability, bool isNodeAbility) {
            for (const auto& group : ability.m_abilityGroupList)
                if (group->m_isForOpponent) opponent->m_characterDetails->AddDynamicAbility(group, isNodeAbility);
        };
        if (isKnown) teach(episode->GetDifficulty(PlayedMap::DifficultyIndex()).m_dynamicAbility, false);
        teach(node.m_dynamicAbility, true);
        for (const EpisodeNode* from : PlayedMap::GetInfluencers(node)) teach(from->m_dynamicAbility, true);
    }
}

void PlayedMap::SetFights(const EpisodeNode& node) {
    if (!node.HasFight()) return;
    for (const auto& fight : node.m_nodeFightList) {
        fight->SetFightType(OpponentMultiplier());
        fight->m_fight->InitAllOpponents();
        TellApart(fight->m_fight->GetAllOpponents(), MapPosition::Mode());
    }
    HandleDynamicAbilities(node);
}
