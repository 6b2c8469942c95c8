#include "progression/PlayedMap.h"

#include <algorithm>
#include <array>

#include "config/GameVariables.h"
#include "core/ItemCategory.h"
#include "core/MatchTypes.h"
#include "fight/match/FightForm.h"
#include "player/PlayerData.h"
#include "player/Team.h"
#include "player/TeamSystem.h"
#include "player/items/BeltBonus.h"
#include "progression/AllianceMaps.h"
#include "progression/EpisodeData.h"
#include "progression/MapPosition.h"
#include "progression/PlayerProgressionData.h"
#include "progression/PvEProgressionData.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/versus/PvPRivalProgressionData.h"
#include "robots/CharacterDetails.h"
#include "robots/OutfitIds.h"
#include "robots/Outfits.h"

void PlayedMap::Enter(eGameMode mode, const Ptr<EpisodeData>& episode, EpisodeNode& node, int index, int fight) {
    MapPosition& place = MapPosition::Current();
    place.m_gameMode = mode;
    place.isSponsored = false;
    place.m_currentEpisode = episode;
    place.m_episodeNode = &node;
    node.SetFights(index);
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
            return PlayerProgressionData::Instance ? PlayerProgressionData::Instance->m_pvpRivalMode.Get() : nullptr;
        case eGameMode::ALLIANCE_EVENT:
            return ProgressOf(MapPosition::Current().m_AllianceEvent);
        case eGameMode::ALLIANCE_WAR:
        case eGameMode::ALLIANCE_DEFENSE:
            return AllianceMaps::OfWar(MapPosition::Mode());
        default:
            return nullptr;
    }
}

static const auto& BeltRules(eGameMode mode) {
    const GameVariables& rules = GameVariables::Instance();
    return mode == eGameMode::STORY_MODE ? rules.StoryModeBeltBonusConfig : rules.PvEBeltBonusConfig;
}
// Whether a win brings a belt. The belt's bonus counts for this fight already.
static bool IsForBelt(const NodeFight& fight, eGameMode mode) {
    return (mode == eGameMode::STORY_MODE || mode == eGameMode::PVE_EVENT || mode == eGameMode::ALLIANCE_EVENT) &&
           BeltRules(mode).ActiveDuration > 0 && FightForm::GetFightTitle(fight.m_fightType);
}

static float BeltBonusOf(const NodeFight& fight, const MapProgress& map) {
    return IsForBelt(fight, map.Mode()) ? BeltRules(map.Mode()).Multiplier : map.GetActiveBeltMultiplier();
}

static PartTaken PartLeft(const NodeFight& fight, const MapProgress* map) {
    return map ? map->PartLeft(fight) : PartTaken();
}

static std::vector<RewardItem> PrizeWithoutBelt(const NodeFight& fight, const MapProgress* map, PartTaken part,
                                                int difficulty = -1) {
    std::vector<RewardItem> prize = fight.m_reward.CertainItems();
    if (RewardItem shards = map ? map->ShardsOfWin(difficulty) : RewardItem(); shards.m_quantity > 0)
        prize.push_back(shards);
    return part.Of(std::move(prize));
}

static std::vector<RewardItem> MoreByBelt(const NodeFight& fight, const MapProgress& map, PartTaken part) {
    std::vector<RewardItem> more = part.Of(fight.m_reward.CertainItems());
    for (RewardItem& item : more)
        item.m_quantity = int(float(item.m_quantity) * BeltBonusOf(fight, map)) - item.m_quantity;
    return more;
}

static void DropNothings(std::vector<RewardItem>& prize) {
    std::erase_if(prize, [](auto& item) { return item.m_quantity < 1; });
}

std::vector<RewardItem> PlayedMap::PrizeOf(const NodeFight& fight, const MapProgress* map) {
    return PrizeOf(fight, map, PartLeft(fight, map));
}
std::vector<RewardItem> PlayedMap::PrizeOf(const NodeFight& fight, const MapProgress* map, PartTaken part) {
    std::vector<RewardItem> prize = PrizeWithoutBelt(fight, map, part);
    const std::vector<RewardItem> more = map ? MoreByBelt(fight, *map, part) : std::vector<RewardItem>();
    for (std::size_t i = 0; i < more.size(); ++i) prize[i].m_quantity += more[i].m_quantity;
    DropNothings(prize);
    return prize;
}

static std::vector<RewardItem> OwnPrizeOfBelt(const NodeFight& fight, const MapProgress* map, PartTaken part) {
    const PlayerData* player = PlayerData::Instance;
    bool hasBelt =
        map && player && (IsForBelt(fight, map->Mode()) || player->m_activeBeltBonusList->HasValidBelt(map->Mode()));
    return hasBelt ? part.Of(fight.m_beltBonusReward.CertainItems()) : std::vector<RewardItem>();
}

static PlayedMap::PrizeParts InParts(const NodeFight& fight, const MapProgress* map, PartTaken part,
                                     int difficulty = -1) {
    PlayedMap::PrizeParts parts{PrizeWithoutBelt(fight, map, part, difficulty),
                                map ? MoreByBelt(fight, *map, part) : std::vector<RewardItem>()};
    std::ranges::copy(OwnPrizeOfBelt(fight, map, part), std::back_inserter(parts.ofBelt));
    DropNothings(parts.own), DropNothings(parts.ofBelt);
    auto isXp = [](auto& item) { return item.m_ItemCategory == eItemCategory::XP; };
    std::ranges::copy_if(parts.ofBelt, std::back_inserter(parts.own), isXp);
    std::erase_if(parts.ofBelt, isXp);
    return parts;
}

PlayedMap::PrizeParts PlayedMap::PrizeInParts(const NodeFight& fight) {
    return InParts(fight, Progress(), PartLeft(fight, Progress()));
}
PlayedMap::PrizeParts PlayedMap::PrizeWon(int difficulty) {
    const NodeFight* fight = NodesFight();
    const MapProgress* map = Progress();
    return fight ? InParts(*fight, map, map ? map->PaidPart() : PartTaken(), difficulty) : PrizeParts();
}

std::vector<RewardItem> PlayedMap::PrizeWithBelt(const NodeFight& fight, const MapProgress* map) {
    std::vector<RewardItem> prize = PrizeOf(fight, map);
    std::ranges::copy(OwnPrizeOfBelt(fight, map, PartLeft(fight, map)), std::back_inserter(prize));
    DropNothings(prize);
    return prize;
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
    // There is no event if it was already over, or if the player has left the alliance.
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

// All robots of the player count, because it isn't known yet which of them will fight. Outfits from earlier calls don't
// count, so an opponent looks the same everywhere. On maps that players share, opponents first get an outfit that isn't
// their default one. So most players see the same, even those who own that robot. Robots of other players wear what
// their owners have chosen, and a rival's robots keep their outfits, unless one of the player's robots looks the same.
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
