#include "analytics/PlayerState.h"

#include "core/BoostTypes.h"
#include "core/MatchTypes.h"
#include "core/ShowTypes.h"
#include "engine/scene/Loop.h"
#include "fight/match/Fight.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "online/records/QV_League.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/PlayerTeamSystem.h"
#include "player/Team.h"
#include "player/items/Boosts.h"
#include "player/items/ItemInventory.h"
#include "player/items/XpLevels.h"
#include "progression/EpisodeData.h"
#include "progression/MapPosition.h"
#include "progression/PvEProgressionData.h"
#include "progression/SeasonData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/versus/VersusBout.h"
#include "robots/CharacterDetails.h"

namespace QVA {

int PvP_Single_FightCount = 0, PvP_Tag_FightCount = 0, PvP_Rival_FightCount = 0;
[[maybe_unused]] static const bool countsAnew =
    (engine::OnReset([] { PvP_Single_FightCount = PvP_Tag_FightCount = PvP_Rival_FightCount = 0; }), true);

static const PlayerData& ThePlayer() { return *PlayerData::Instance; }

std::string GetXPLevel() { return NumberText(ThePlayer().m_XpLevels->m_CurrentXpLevel); }
std::string GetXPBalance() { return NumberText(ThePlayer().m_XpLevels->m_CurrentXp); }
std::string GetXPStatus(int earned) { return Bars(GetXPLevel(), earned, GetXPBalance()); }
bool IsBeforeFirstFight(MapProgress& progress) {
    return progress.m_currentNodeIndex == 0 && progress.GetStreaks().losses == 0;
}
int SessionsBefore() { return int(ThePlayer().m_sessionCount) - 1; }

std::string GetEnergy() {
    const ModeSpecificEnergy& energy = *ThePlayer().m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::DEFAULT);
    return Bars(energy.m_EnergyLevel, energy.m_MaxEnergyLevel);
}

std::string GetActiveBoosts() {
    std::vector<std::string> names;
    for (const auto& running : ThePlayer().m_PlayerInventory->m_ItemsInventory->m_ActiveBoostCollection)
        if (auto boost = running.As<BoostBase>()) names.push_back(Value(boost->m_eBoostID).Text());
    return Join(names, "|");
}

static const char* Gender(const CharacterDetails& robot) { return robot.m_IsMale ? "Male" : "Female"; }

std::string GetCharacterInfo(Robot robot) {
    if (!robot) return {};
    return Bars(robot->m_eNames, robot->m_characterRarity, robot->m_CharRating, robot->m_currentRank,
                robot->m_currentLevel);
}
std::string GetCharacterInfoForEvent(Robot robot) {
    return robot ? Bars(GetCharacterInfo(robot), Gender(*robot), robot->m_characterColors) : std::string();
}
std::string GetCharacterInfo1(Robot robot) {
    return robot ? Bars(GetCharacterInfoForEvent(robot), robot->m_ShowType) : std::string();
}
std::string GetCharInfoString(Robot robot) {
    if (!robot) return {};
    return Bars(robot->m_eNames, robot->m_characterRarity, robot->m_CharRating, robot->m_IsMale ? "MALE" : "FEMALE",
                robot->m_characterColors, robot->m_ShowType, robot->m_OverDriveLevel);
}

// Joins the texts of up to three robots. Stops at the first empty slot.
template <class Text>
static std::string OfTeam(const Robots& team, const char* separator, Text text) {
    std::vector<std::string> texts;
    for (std::size_t i = 0; i < std::min<std::size_t>(team.size(), 3) && team[i]; ++i) texts.push_back(text(*team[i]));
    return Join(texts, separator);
}
std::string GetTeamText(const Robots& team) {
    return OfTeam(team, "|", [](const CharacterDetails& robot) {
        return Bars(robot.m_eNames, robot.m_characterRarity, robot.CurrentHealth());
    });
}
std::string GetCharactersInfo(const Robots& team) {
    return OfTeam(team, "||", [](const CharacterDetails& robot) {
        return Bars(robot.m_eNames, robot.m_CharRating, robot.m_currentRank, robot.CurrentHealth());
    });
}
std::string GetCharacterInfo_(const Robots& team) {
    return OfTeam(team, "||", [](const CharacterDetails& robot) {
        return Bars(robot.m_eNames, robot.m_characterRarity, robot.m_CharRating);
    });
}

const CharacterDetails* At(const Robots& team, std::size_t i) { return i < team.size() ? team[i].Get() : nullptr; }

bool GetSynergyStatus(const Robots& team) {
    const Team* squad = PlayerData::Instance->CurrentTeam();
    const Robots mates = squad ? squad->GetCharacters() : team;
    auto isHelped = [&](const CharacterDetails* robot) {
        return robot && std::ranges::any_of(robot->m_SynergyList, [&](auto& one) {
                   return HelpersOf(*robot, one, mates, MapPosition::Mode()) > 0;
               });
    };
    return isHelped(At(team, 0)) || isHelped(At(team, 1));
}

static Robots RobotsOf(const ZELTTagTeam* team) {
    Robots robots = team ? team->PlayerDetails() : Robots();
    std::erase(robots, nullptr);
    return robots;
}
Robots MyTeam() { return RobotsOf(Fight::Current().teams.PlayerTagTeam()); }
Robots TheirTeam() { return RobotsOf(Fight::Current().teams.OpponentTagTeam()); }

std::string GetNodeDetails(const EpisodeNode* node) {
    if (!node) return {};
    auto fight = [&](std::size_t i) -> Value {
        return i < node->m_nodeFightList.size() ? Value(node->m_nodeFightList[i]->m_fightType) : "";
    };
    switch (node->m_nodeType) {
        case eNodeType::FIGHT_REWARD:
        case eNodeType::ALLIANCE_COOP_NODE:
            return Bars(node->m_nodeType, fight(0));
        case eNodeType::CHOICE_NODE:
            return Bars(node->m_nodeType, fight(0), fight(1));
        case eNodeType::GATE_NODE:
            return "EMPTY_NODE|NONE";
        case eNodeType::INTERFERENCE:
        case eNodeType::ONE_AT_A_TIME:
            return {};
        default:
            return Bars(node->m_nodeType, "NONE");
    }
}

static std::string WithMode(std::string_view mode, const std::string& text) {
    return mode.empty() ? text : Bars(mode, text);
}

StoryPlace StoryPlace::Now() {
    auto* story = StoryModeProgressionData::Current();
    if (!story) return {};
    // While the rewards of a season are given, the player has already left its last episode, and there is no next one.
    const SeasonProgressionData* season = story->GetSeasonData(-1);
    const bool isOver = season && story->m_currentEpisodeIndex >= int(season->m_episodes.size());
    return {story->m_currentSeasonIndex, isOver ? story->m_prevEpisodeIndex : story->m_currentEpisodeIndex,
            story->m_currentNodeIndex, story->m_currentDifficultyIndex};
}

std::string GetStoryModeStatus(std::string_view mode, const StoryPlace& place, Form form) {
    const StoryModeManager& stories = StoryModeManager::Instance();
    std::string way = stories.IsExtendedStory() ? fmt::format("T{}_ACT", stories.m_storyIndex) : "SEO";
    way += fmt::format("{}_EP{}_NODE{}", place.season, place.episode, place.node);
    Value difficulty = eDifficulty(place.difficulty);
    if (form == Form::Short) return WithMode(mode, way + "_" + difficulty.Text());
    auto story = stories.GetStory(stories.m_storyIndex);
    auto season = story ? story->GetSeason(place.season) : nullptr;
    auto episode = season ? season->GetEpisode(place.episode) : nullptr;
    const EpisodeNode* node = episode ? episode->GetNode(place.difficulty, place.node) : nullptr;
    return WithMode(mode, Bars(way, difficulty, GetNodeDetails(node)));
}

static std::string PlaceOnMap(const EventData& event, int node, int difficulty, Form form) {
    std::string way = fmt::format("EV{}_{}_NODE{}", event.league->id, event.league->name, node);
    if (!event.m_episodeData || !event.m_episodeData->IsDifficultyValid(difficulty)) return way;
    Value target = event.m_episodeData->GetDifficulty(difficulty).GetTargetDifficulty(eDifficulty(difficulty));
    if (form == Form::Short) return way + "_" + target.Text();
    return Bars(way, target, GetNodeDetails(event.m_episodeData->GetNode(difficulty, node)));
}

std::string PlaceIn(const EventData& event, int node, int difficulty, Form form) {
    const PvEProgressionData* progress = event.league ? event.PvEModeData().Get() : nullptr;
    if (!progress || progress->m_currentDifficultyIndex < 0) return {};
    return PlaceOnMap(event, node < 0 ? progress->m_currentNodeIndex : node,
                      difficulty < 0 ? progress->m_currentDifficultyIndex : difficulty, form);
}

std::string GetPvEEventModeStatus(std::string_view mode, int node, int difficulty, Form form) {
    const Ptr<EventData>& event = MapPosition::Current().m_PvEEvent;
    std::string place = event ? PlaceIn(*event, node, difficulty, form) : "";
    return place.empty() ? place : WithMode(mode, place);
}

std::string GetPVPModeStatus(eVersusMode mode, Form form) {
    // The event of the versus fight, even if the player has gone on to another one.
    const Ptr<EventData>& played = VersusBout::Current().event;
    std::string name(NameOf(mode)), event = played ? played->LeagueID() : "";
    const char* join = form == Form::Short ? "_" : "|";
    if (mode == eVersusMode::SINGLE)
        return fmt::format("{0}|{1}{3}{2}{3}1V1", name, SessionsBefore(), PvP_Single_FightCount, join);
    if (mode == eVersusMode::TAG) return fmt::format("{0}|{1}{3}Tag{3}{2}", name, PvP_Tag_FightCount, event, join);
    if (mode == eVersusMode::RIVALS)
        return fmt::format("{0}|{1}{3}{2}", name, SessionsBefore(), PvP_Rival_FightCount, join);
    return {};
}

static std::string ModeStatus(bool withName, Form form) {
    eGameMode mode = MapPosition::Mode();
    std::string_view name = withName ? NameOf(mode) : std::string_view();
    if (mode == eGameMode::STORY_MODE) return GetStoryModeStatus(name, StoryPlace::Now(), form);
    if (mode == eGameMode::PVE_EVENT) return GetPvEEventModeStatus(name, -1, -1, form);
    return mode == eGameMode::NONE && withName ? "NONE" : GetPVPModeStatus(VersusBout::Current().mode, form);
}
std::string GetModeStatus(Form form) { return ModeStatus(true, form); }
std::string GetModePlace() { return ModeStatus(false, Form::Long); }

Ptr<EventData> PlayedEvent() {
    return MapPosition::Mode() == eGameMode::PVE_EVENT ? MapPosition::Current().m_PvEEvent
                                                       : VersusBout::Current().event;
}

// The name in reports for the show that the player fights for. Only the first two shows have one.
std::string GetShowTypeString() {
    static constexpr const char* factions[] = {"Duv", "Ve"};
    int show = Number(ThePlayer().m_PlayerTeamSystem->GetMySelectedShowType());
    return show == 0 || show == 1 ? factions[show] : "NULL";
}
std::string GetTeamSelectString() { return "Team_Select_" + GetShowTypeString(); }
std::string TeamSelect(const EventData* event) {
    return event && event->m_isTeamSelect ? GetTeamSelectString() : std::string();
}

}  // namespace QVA
