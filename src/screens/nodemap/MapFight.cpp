#include "screens/nodemap/MapFight.h"

#include <algorithm>
#include <functional>
#include <ranges>
#include <set>
#include <string>
#include <tuple>

#include "config/Localization.h"
#include "core/MatchTypes.h"
#include "core/SaveChanges.h"
#include "engine/base/Random.h"
#include "engine/base/Sort.h"
#include "engine/scene/Loop.h"
#include "engine/widgets/Layout.h"
#include "fight/fighter/Contender.h"
#include "fight/match/AutoFight.h"
#include "fight/match/Fight.h"
#include "fight/match/FightInfo.h"
#include "fight/match/FightSetup.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "hub/GameManager.h"
#include "player/COwnedCharacter.h"
#include "player/GameParts.h"
#include "player/PlayerData.h"
#include "player/PlayerModeEnergy.h"
#include "player/TeamSystem.h"
#include "player/TutorialProgressionData.h"
#include "player/items/XpLevels.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeProgressionData.h"
#include "progression/FightBase.h"
#include "progression/MapEvents.h"
#include "progression/MapPosition.h"
#include "progression/MapProgress.h"
#include "progression/MatchUp.h"
#include "progression/PlayedFight.h"
#include "progression/PlayedMap.h"
#include "progression/PlayerProgressionData.h"
#include "progression/StoryModeManager.h"
#include "progression/events/EventData.h"
#include "progression/tutorial/LessonEvents.h"
#include "progression/versus/VersusBout.h"
#include "robots/CharacterDetails.h"
#include "save/PlayerSaveData.h"
#include "screens/frame/UIManager.h"
#include "screens/home/PanelPopupEnergyInfo.h"
#include "screens/squad/PanelMenuSquadListObject.h"
#include "screens/story/PanelMenuNarration.h"
#include "ui/PopUpBase.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/TutorialEvents.h"

// Announces that an unexpected robot fights for the player in this one fight.
class PanelPopupSurpriseFight : public PopUpBase {
public:
    static bool Open(const Ptr<CharacterDetails>& robot, Callback<> seen);  // false: there is no such popup

protected:
    WIDGET(SceneObject, objCharacter);
    WIDGET(UILabel, labelDesc);
};

LAYOUT_CLASS(PanelPopupSurpriseFight);

bool PanelPopupSurpriseFight::Open(const Ptr<CharacterDetails>& robot, Callback<> seen) {
    if (!PopupManager::Instance) return false;
    auto closed = [seen](const std::string&, PopupButtonClick, PopUpBase*) { seen(); };
    auto& popup = PopupManager::Open<PanelPopupSurpriseFight>(closed);
    auto& card = Layout::Make<PanelMenuSquadListObject>(*popup.objCharacter);
    card.InitSquad(robot, false);
    card.EnableSquadInfo(robot, StatsOf(*robot));
    popup.labelDesc->SetText(
        Localize("k_POP_SURPRISE_DESC_" + std::to_string(Random::Show.Range(1, 4)), robot->GetNameDisplay()));
    popup.Filled();
    return true;
}

MapFight::MapFight() : MapFight(PlayedMap::Progress()) {}

MapFight::MapFight(MapProgress* progress) : progress_(progress) {
    node_ = progress_ ? progress_->GetCurrentNode() : nullptr;
}

FightCount MapFight::Fights() const {
    const auto* record = node_ ? progress_->GetDifficultyData() : nullptr;
    if (!record) return {};
    return progress_->GetCurrentEpisode()->GetDifficulty(progress_->m_currentDifficultyIndex).CountFights(*record);
}

bool MapFight::IsPlayersOwn() const {
    return progress_ && (progress_->Mode() == eGameMode::STORY_MODE || progress_->Mode() == eGameMode::PVE_EVENT);
}

bool MapFight::IsShared() const {
    const eGameMode mode = progress_ ? progress_->Mode() : eGameMode::NONE;
    const auto& event = MapPosition::Current().m_AllianceEvent;
    return mode == eGameMode::ALLIANCE_WAR || mode == eGameMode::ALLIANCE_DEFENSE ||
           (mode == eGameMode::ALLIANCE_EVENT && event && event->IsAllianceEventSet());
}

// Entering a map pays for its first fight. On maps that players share each place is paid separately.
bool MapFight::IsTriedAgain() const {
    auto* difficulty = progress_->GetDifficultyData();
    return progress_->m_currentNodeIndex == 0 && !IsShared() ? difficulty && difficulty->m_status == eStatus::ACTIVE
                                                             : progress_->GetNodeActive(progress_->m_currentNodeIndex);
}

// The step to the first node costs as much as the episode. Another try after a defeat is free.
int MapFight::StepCost() const {
    auto episode = progress_->GetCurrentEpisode();
    int difficulty = progress_->m_currentDifficultyIndex, node = progress_->m_currentNodeIndex;
    return std::max(0, node == 0 ? episode->GetEnergyInit(difficulty) : episode->GetEnergy(difficulty, node));
}
int MapFight::EnergyCost() const { return node_ && !IsTriedAgain() ? StepCost() : 0; }
bool MapFight::IsPaid() const { return node_ && IsTriedAgain() && StepCost() > 0; }

std::vector<const EpisodeNode*> MapFight::OpenNodes() const {
    std::vector<const EpisodeNode*> open;
    if (!node_) return open;
    const auto& nodes = progress_->GetCurrentEpisode()->GetDifficulty(progress_->m_currentDifficultyIndex).Nodes;
    for (std::size_t i = 0; i < nodes.size(); ++i)
        if (progress_->GetNodePlayable(int(i))) open.push_back(nodes[i].Get());
    return open.empty() ? std::vector<const EpisodeNode*>{node_} : open;
}

MapFight::Robots MapFight::Opponents() const {
    Robots robots;
    for (const EpisodeNode* node : OpenNodes())
        for (std::size_t i = 0; node->HasFight() && i < node->m_nodeFightList.size(); ++i)
            for (auto& robot : node->m_nodeFightList[i]->GetCharacterDetails()) robots.push_back(robot);
    if (progress_) PlayedMap::TellApart(robots, progress_->Mode());
    return robots;
}

bool MapFight::IsChoice() const {
    return node_ && node_->m_nodeType == eNodeType::CHOICE_NODE && node_->m_nodeFightList.size() > 1;
}

bool MapFight::IsReward() const { return node_ && (!node_->HasFight() || node_->m_nodeFightList.empty()); }

bool MapFight::OffersAdvantage() const {
    return node_ && progress_->MayChooseEnhancement(progress_->m_currentNodeIndex);
}

bool MapFight::IsBarred() const {
    std::string rule;
    return node_ && !node_->Admits(PlayerData::Instance->AllCharacters(), rule);
}

bool MapFight::Collect(MapProgress& progress, const EpisodeNode& node) {
    // A popup shows the reward; otherwise it flies to the currency bar.
    const bool isTold = node.m_nodeType != eNodeType::EMPTY_NODE;
    if (!isTold) PanelMenuPlayerEvents::OnToggleCurrencyFlyerEvent(true);
    const bool goesOn = progress.FinishNode();
    if (!isTold) PanelMenuPlayerEvents::OnToggleCurrencyFlyerEvent(false);
    return goesOn;
}

void MapFight::CollectRewards() {
    auto isOpen = [&] {
        return IsReward() && !IsBarred() && progress_->GetNodePlayable(progress_->m_currentNodeIndex);
    };
    for (int i = 0; i < 50 && isOpen(); ++i) {
        Collect(*progress_, *node_);
        node_ = progress_->GetCurrentNode();
    }
}

static MapFight::Healths repaired;
[[maybe_unused]] static const bool forgets = (engine::OnReset([] { repaired.clear(); }), true);

MapFight::Healths MapFight::TakeRepaired() { return std::exchange(repaired, {}); }

void MapFight::Exchange(Healths& healths) {
    for (auto& [robot, health] : healths) {
        float before = robot->CurrentHealth();
        robot->SetCurrentHealth(health);
        health = before;
    }
}

static void RepairAll() {
    repaired.clear();
    for (auto& robot : PlayerData::Instance->AllCharacters())
        if (robot->IsHurt()) repaired.emplace_back(robot, robot->FullHealth());
    MapFight::Exchange(repaired);
}

static bool HasTooFew(const MatchUp& match) {
    auto mayGo = [&](auto& robot) { return match.GetEligible(robot) && robot->IsFit(); };
    return std::ranges::count_if(PlayerData::Instance->AllCharacters(), mayGo) < match.PlayerCount();
}

bool MapFight::RepairsAll() const { return HasOwnTeam() && IsFightKnown() && HasTooFew(MatchUp(*node_, 0)); }

bool MapFight::RepairForNextTry() const {
    bool isNext = IsPlayersOwn() && node_ && IsTriedAgain();
    if (!isNext || !RepairsAll()) return false;
    RepairAll();
    return !TakeRepaired().empty();
}

// If too few robots can fight, all are repaired, so that the player can always go on.
MapFight::Robots MapFight::Squad(const MatchUp& match) {
    if (auto lent = PlayedMap::NodesFight()->MakeLentRobot()) return {lent};
    if (HasTooFew(match)) RepairAll();
    Gather(match);
    return PlayerData::Instance->m_teamSystem->GetTeam(progress_->Mode())->GetCharacters();
}

bool MapFight::IsFightKnown() const { return bool(node_->m_nodeFightList[0]->m_fight); }

bool MapFight::HasOwnTeam() const {
    return IsPlayersOwn() && node_ && !IsReward() &&
           node_->m_nodeFightList[0]->m_fightType != eFightType::FIGHT_SURPRISE;
}
bool MapFight::ProposesTeam() const {
    const bool isForAlliance = progress_ && progress_->Mode() == eGameMode::ALLIANCE_EVENT && !IsShared();
    return HasOwnTeam() || (isForAlliance && node_ && !IsReward());
}
void MapFight::Gather() const {
    if (ProposesTeam() && IsFightKnown()) Gather(MatchUp(*node_, 0));
}

// Moves the robots that do best against these opponents to the front.
static void PutForward(MapFight::Robots& robots, const MatchUp& match, bool areMended) {
    MapFight::Robots able = robots;
    std::erase_if(able, [&](auto& robot) { return !areMended && VersusBout::IsBadlyHurt(*robot); });
    for (int place : match.DefaultSelection(able)) {
        if (place < 0) continue;
        auto at = std::ranges::find(robots, able[std::size_t(place)]);
        std::rotate(robots.begin(), at, at + 1);
    }
}

// Includes the bonus that robots of a team give each other.
static float StrengthTogether(const MapFight::Robots& robots, eGameMode mode) {
    float sum = 0;
    for (auto& robot : robots) sum += StatsOf(*robot, robots, mode).rating;
    return sum;
}

// The present team stays if it is stronger together than the new one, and has all the robots that would fight.
bool MapFight::StaysTogether(const Robots& present, const Robots& best, const MatchUp& match) const {
    auto isThere = [&](auto& robot) { return std::ranges::count(present, robot) > 0; };
    auto mayStay = [&](auto& robot) { return match.GetEligible(robot) && !VersusBout::IsBadlyHurt(*robot); };
    return present.size() == best.size() && std::ranges::all_of(present, mayStay) &&
           std::ranges::all_of(best | std::views::take(match.PlayerCount()), isThere) &&
           StrengthTogether(present, progress_->Mode()) > StrengthTogether(best, progress_->Mode());
}

static MapFight::Change change;
static SquadInfo lastToJoin;  // a robot that leaves the team and comes back isn't reported as new
[[maybe_unused]] static const bool forgetsChange =
    (engine::OnReset([] { change = {}, lastToJoin = {}; }), Fight::OnEnded.Add([](Fight&) { change = {}; }),
     true);  // the player has seen who fought

MapFight::Change MapFight::TakeChange() { return std::exchange(change, {}); }

static void NoteChange(const MapFight::Robots& before, const MapFight::Robots& now, const MatchUp& match) {
    // Compares by name and rarity, because the proposed team may hold another copy of the same robot.
    auto isIn = [](auto& robots, auto& robot) {
        return std::ranges::any_of(robots, [&](auto& one) { return one->Info() == robot->Info(); });
    };
    Ptr<CharacterDetails> newest;
    for (auto& [key, owned] : PlayerData::Instance->m_ownedCharacters)
        if (isIn(before, owned->m_character) || isIn(now, owned->m_character)) newest = owned->m_character;
    auto goes = std::ranges::find_if(before, [&](auto& robot) {
        return !isIn(now, robot) && match.GetEligible(robot) && !VersusBout::IsBadlyHurt(*robot);
    });
    if (goes == before.end() || isIn(before, newest)) return;
    if (std::exchange(lastToJoin, newest->Info()) != newest->Info()) change = {newest, *goes};
}

static int PlacesOf(const Team& team, const MapProgress* map) {
    const int open = team.GetUnlockedSlotCount(), most = map ? map->TeamPlaces() : 0;
    return most > 0 ? std::min(open, most) : open;
}

// If the player has built a team, it stays. Otherwise the best robots are chosen. A strong one that is badly damaged
// leaves its place to another, unless it will be repaired before the fight. If a map admits only some of the player's
// team, other robots fill the free places.
void MapFight::Gather(const MatchUp& match) const {
    Team& team = *PlayerData::Instance->m_teamSystem->GetTeam(progress_->Mode());
    const EntryEligibilty* rules = progress_->EntryRules();
    const bool hasPlace = rules && rules->SendHome(team);
    const int places = PlacesOf(team, progress_);
    auto mayFight = [&](auto& robot) { return match.GetEligible(robot); };
    const bool isOwn = team.m_id == Team::PlayersChoice && std::ranges::any_of(team.GetCharacters(), mayFight);
    if (isOwn && !hasPlace && team.GetNonEmptySlotCount() <= places) return;
    const Robots chosen = isOwn ? team.GetCharacterListForTeam() : Robots();
    Robots robots = PlayerData::Instance->AllCharacters();
    std::erase_if(robots, [rules](auto& robot) { return rules && !rules->GetEligible(robot); });
    const bool areMended = HasTooFew(match);
    StableSort(robots, std::greater(), [&](auto& robot) {
        bool isAsGood = areMended || !VersusBout::IsBadlyHurt(*robot);
        return std::tuple(std::ranges::count(chosen, robot) > 0, mayFight(robot), areMended || robot->IsFit(),
                          robot->m_CharRating * (isAsGood ? 1 : robot->HealthFactor()));
    });
    if (!isOwn) PutForward(robots, match, areMended);
    robots.resize(std::min(robots.size(), std::size_t(places)));
    const Robots before = team.GetCharacterListForTeam();
    if (StaysTogether(before, robots, match)) return;
    NoteChange(before, robots, match);
    std::vector<SquadInfo> infos;
    for (auto& robot : PlayerData::Instance->AllCharacters())  // the same order on all pages, whatever their damage
        if (std::ranges::count(robots, robot)) infos.push_back(robot->Info());
    team.SetCharactersForSlots(progress_->Mode(), infos, isOwn ? Team::PlayersChoice : "");
}

static MapFight::Robots StrongestFirst() {
    return PlayerData::Instance->GetTopCharacters(int(PlayerData::Instance->AllCharacters().size()));
}

// Null also if the robot that takes the free place is badly damaged itself.
Ptr<CharacterDetails> MapFight::WhoIsMissing(const MatchUp& match, const Robots& present) {
    const Team* team = PlayerData::Instance->CurrentTeam();
    if (!team || team->m_id == Team::PlayersChoice) return nullptr;
    auto isHurt = [](auto& robot) { return robot && VersusBout::IsBadlyHurt(*robot); };
    if (std::ranges::any_of(present, isHurt)) return nullptr;  // there are too few others
    Robots strongest = StrongestFirst();
    std::erase_if(strongest, [&](auto& robot) { return !match.GetEligible(robot); });
    strongest.resize(std::min(strongest.size(), std::size_t(PlacesOf(*team, PlayedMap::Progress()))));
    std::erase_if(strongest,
                  [&](auto& robot) { return !VersusBout::IsBadlyHurt(*robot) || std::ranges::count(present, robot); });
    auto hasFought = [](auto& robot) { return std::ranges::count(MapPosition::Current().fighters, robot->Info()) > 0; };
    auto latest = std::ranges::find_if(strongest, hasFought);
    return latest != strongest.end() ? *latest : strongest.empty() ? nullptr : strongest.front();
}
Ptr<CharacterDetails> MapFight::WhoSitsOut(const MatchUp& match, const Robots& team) {
    auto goes = [&](auto& robot) {
        const auto places = match.DefaultSelection(team);
        return std::ranges::any_of(places, [&](int i) { return i >= 0 && team[std::size_t(i)] == robot; });
    };
    Ptr<CharacterDetails> strongest;
    for (auto& robot : team) {
        if (!robot || !VersusBout::IsBadlyHurt(*robot) || goes(robot)) continue;
        if (strongest && strongest->m_CharRating >= robot->m_CharRating) continue;
        Healths whole{{robot, robot->FullHealth()}};
        Exchange(whole);
        if (goes(robot)) strongest = robot;
        Exchange(whole);
    }
    return strongest;
}
Ptr<CharacterDetails> MapFight::WhoStaysAtHome(const MatchUp& match, const Robots& present) {
    const Team* team = PlayerData::Instance->CurrentTeam();
    auto isIdle = [&](auto& robot) { return robot && !match.GetEligible(robot); };
    if (!team || team->m_id != Team::PlayersChoice || std::ranges::none_of(present, isIdle)) return nullptr;
    Robots strongest = StrongestFirst();
    auto best = std::ranges::find_if(
        strongest, [&](auto& robot) { return match.GetEligible(robot) && !VersusBout::IsBadlyHurt(*robot); });
    return best == strongest.end() || std::ranges::count(present, *best) ? nullptr : *best;
}
Ptr<CharacterDetails> MapFight::WhoIsMissing() const {
    return HasOwnTeam() && IsFightKnown()
               ? WhoIsMissing(MatchUp(*node_, 0), PlayerData::Instance->CurrentTeam()->GetCharacters())
               : nullptr;
}

// Stores full health for the opponents, who may have become stronger since the map was opened.
void MapFight::StoreFullHealth() {
    for (std::size_t fight = 0; fight < node_->m_nodeFightList.size(); ++fight) {
        const auto& opponents = node_->m_nodeFightList[fight]->m_opponentList;
        for (std::size_t i = 0; i < opponents.size(); ++i)
            progress_->SetOpponentHealthAfterFight(progress_->m_currentDifficultyIndex, progress_->m_currentNodeIndex,
                                                   int(fight), int(i), opponents[i]->m_characterDetails->m_Health);
    }
}

// Giants keep all damage. Opponents that are far too strong for the player are fully repaired, all others to 70
// percent.
float MapFight::PatchedUp(const CharacterDetails& opponent) {
    if (opponent.StatOverrideValid()) return 0;
    auto best = PlayerData::Instance->GetTopCharacters(1);
    return !best.empty() && best[0]->m_CharRating < 0.5f * opponent.m_CharRating ? 1 : 0.7f;
}

// Sets the opponents' health. They keep a part of the damage from earlier tries. Without the repair a player could beat
// any opponent by coming back often enough. The opponents of an alliance's map keep all damage.
void MapFight::MeetOpponents() {
    MapPosition& place = MapPosition::Current();
    const Robots opponents = place.m_currentFight->GetAllOpponents();
    place.opponentHealth = 0;
    for (std::size_t i = 0; i < opponents.size(); ++i) {
        CharacterDetails& robot = *opponents[i];
        float least = IsPlayersOwn() ? PatchedUp(robot) * robot.FullHealth() : 0;
        int left = progress_->GetOpponentHealth(progress_->m_currentNodeIndex, place.m_currentFightIndex, int(i));
        robot.SetCurrentHealth(std::max(float(left), least));
        place.opponentHealth += robot.CurrentHealth();
    }
}

// Holds the map as well, so that its memory isn't reused and a node of another map can't get the same address.
struct KnownNode {
    Ptr<EpisodeData> map;
    const EpisodeNode* node = nullptr;
    bool operator==(const KnownNode& other) const { return node == other.node; }
};
// The node that the player has entered. It is reported only once, although both the map and the fight call PayEntry.
static KnownNode entered;
static KnownNode firstTry;   // a node where the player has never fought; null again once that fight is prepared
static KnownNode announced;  // a choice whose hosts have already spoken
static const NodeFight* introduced = nullptr;  // a fight whose robots have already spoken
static std::set<std::string> said;             // lines already shown on tours since the program started
[[maybe_unused]] static const bool forgetsNodes =
    (engine::OnReset([] { entered = firstTry = announced = {}, introduced = nullptr, said.clear(); }), true);

// The energy paid for an entry, and the state of the map before it.
struct PaidEntry {
    const MapProgress* map = nullptr;
    int energy = 0, difficulty = 0, node = 0;
    eStatus mapStatus = eStatus::LOCKED, nodeStatus = eStatus::LOCKED;
};
static PaidEntry paid, paidAtDoor;  // for a single place, and for the whole map
static int& PaidInWar() { return PlayerProgressionData::Instance->m_unFinishedFightData->m_paidWarEnergy; }
static void ForgetEntry() { entered = {}, paid = paidAtDoor = {}; }
[[maybe_unused]] static const bool leaves =
    (MapEvents::OnFightEnds.Add(&ForgetEntry), PlayerSaveData::OnAdoptedEvent.Add(&ForgetEntry),
     engine::OnReset(&ForgetEntry), true);

bool MapFight::CanPayEntry() const {
    auto* energy = PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(progress_->Mode());
    bool can = EnergyCost() <= std::max(energy->EnergyLevel(), 0);
    if (!can) PanelPopupEnergyInfo::Open(energy->m_eModeType);
    return can;
}

bool MapFight::PayEntry() {
    if (!CanPayEntry()) return false;
    int cost = EnergyCost();
    auto* energy = PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(progress_->Mode());
    energy->AttemptConsumeEnergy(cost);
    if (cost > 0 || entered.node != node_) paid = {};
    auto* difficulty = progress_->GetDifficultyData();
    int at = progress_->m_currentNodeIndex;
    if (auto* node = difficulty ? difficulty->GetNode(at) : nullptr; node && cost > 0)
        paid = {progress_, cost, progress_->m_currentDifficultyIndex, at, difficulty->m_status, node->m_status};
    if (progress_->Mode() == eGameMode::ALLIANCE_WAR) PaidInWar() = paid.energy;
    if (cost > 0) PanelMenuPlayerEvents::OnEnergyConsumeEvent(cost, energy->m_eModeType);
    const KnownNode here{progress_->GetCurrentEpisode(), node_};
    MapPosition::Current().m_gameMode = progress_->Mode();  // listeners of the event below ask for this mode's team
    progress_->RecallChosenEnhancement();
    if (node_ && std::exchange(entered, here) != here) MapEvents::OnNodeEntered(*progress_, *node_);
    if (!IsTriedAgain()) firstTry = here;
    if (difficulty) difficulty->m_status = eStatus::ACTIVE;
    progress_->SetNodeActive(at);
    if (cost > 0) {
        progress_->SaveProgress();  // the save has the payment and the entered node together
        SaveChanges::Changed(SaveChanges::ALL);
    }
    return true;
}

static void GiveBack(eGameMode mode, int paidEnergy) {
    if (PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(mode)->GiveBack(paidEnergy))
        PanelNotificationTextEvents::AttemptShowText(
            Localize(mode == eGameMode::ALLIANCE_WAR ? "k_ENTRY_GIVEN_BACK_WAR" : "k_ENTRY_GIVEN_BACK", paidEnergy), 3);
    SaveChanges::Changed(SaveChanges::ALL);
}

void MapFight::PaidAtDoor(const MapProgress& map, int energy) { paidAtDoor = {&map, energy}; }
int MapFight::DueAtDoor(MapProgress& map) {
    const auto* record = map.GetDifficultyData();
    bool hasTaken = record && std::ranges::count(record->m_nodes, eStatus::COMPLETED, &NodeProgressionData::m_status);
    return paidAtDoor.map == &map && !hasTaken ? paidAtDoor.energy : 0;
}
void MapFight::GiveBackAtDoor(MapProgress& map) {
    const int due = DueAtDoor(map);
    paidAtDoor = {};
    if (due > 0) GiveBack(map.Mode(), due);
}

// After the entry is given back, the paths that it had closed are open again.
static void OpenOtherWays(MapProgress& map, DifficultyProgressionData& record) {
    const auto way = DifficultyProgressionData::GetNodeListFromString(record.m_CurrentTraversingPath);
    const auto episode = map.GetCurrentEpisode();
    const EpisodeNode* from = way.empty() || !episode ? nullptr : episode->GetNode(record.m_id, way.back());
    for (int child : from ? from->m_childrenID : std::vector<int>())
        if (auto* node = record.GetNode(child); node && node->m_status == eStatus::INVALID)
            node->m_status = eStatus::UNLOCKED;
}

void MapFight::GiveBackEntry() {
    MapProgress* map = PlayedMap::Progress();
    if (paid.energy < 1 || paid.map != map) return;
    const PaidEntry entry = std::exchange(paid, {});
    auto* difficulty = map->GetDifficultyData(entry.difficulty);
    auto* node = difficulty ? difficulty->GetNode(entry.node) : nullptr;
    if (node && node->m_status == eStatus::ACTIVE) {  // others haven't closed it meanwhile
        node->m_status = entry.nodeStatus;
        OpenOtherWays(*map, *difficulty);
    }
    if (difficulty && difficulty->m_status == eStatus::ACTIVE) difficulty->m_status = entry.mapStatus;
    if (map->Mode() == eGameMode::ALLIANCE_WAR) PaidInWar() = 0;
    GiveBack(map->Mode(), entry.energy);
}

// Gives back only entries to places with a fight. A place without one has already paid its reward.
void MapFight::GiveBackUnfought(MapProgress& map) {
    auto* difficulty = paid.map == &map ? map.GetDifficultyData(paid.difficulty) : nullptr;
    auto* place = difficulty ? difficulty->GetNode(paid.node) : nullptr;
    if (place && place->m_status == eStatus::ACTIVE) GiveBackEntry();
    GiveBackAtDoor(map);
}

bool MapFight::Begin(int fight, Callback<> enter) {
    PlayerData::Instance->m_XpLevels->CacheXpBeforeFight();
    bool isVeryFirst = progress_->Mode() == eGameMode::STORY_MODE && !TutorialEvents::IsInMenuLesson() &&
                       !TutorialProgressionData::HasLearnt(eTutorial::GAMEPLAY_1);
    if (isVeryFirst && UIManager::Instance->GetGameplayTutorialActive(true)) {
        Introduce(true, std::move(enter));
        return true;
    }
    Outcome outcome = Prepare(fight);
    if (outcome == Outcome::NoRobots) PanelNotificationTextEvents::AttemptShowText(Localize("k_UI_NO_ROBOTS"), 3);
    if (outcome != Outcome::Ready) return false;
    auto lent = PlayedMap::NodesFight()->MakeLentRobot();
    if (!lent || !PanelPopupSurpriseFight::Open(lent, [] { ShowSquad(); })) ShowSquad();
    return true;
}

// Opens the page on which the player chooses the robots. The opponents speak only after that, since the player may turn
// back on that page.
void MapFight::ShowSquad() {
    const MapPosition& place = MapPosition::Current();
    UIManager::Instance->ShowSquadSelect(
        place.m_gameMode, place.m_currentEpisode, eDifficulty(PlayedMap::DifficultyIndex()),
        PlayerData::Instance->CurrentTeam()->GetCharacters(), *place.m_episodeNode, place.m_currentFightIndex,
        [](const Robots& robots) {
            LessonEvents::OnFightEntered();
            // An early fight is guided even if the player has come here outside a tutorial.
            bool isStory = MapPosition::Mode() == eGameMode::STORY_MODE;
            if (isStory && !TutorialEvents::Active()) UIManager::Instance->GetGameplayTutorialActive(true);
            if (TutorialEvents::Active()) MapFight().MeetOpponents();  // the tutorial has created new opponents
            SetFighters(robots);
            MapFight().Introduce(true, [] { GameManager::Instance->AttemptChangeState(eGameState::GAME); });
        });
}

void MapFight::Approach(int fight) const {
    PlayedMap::Enter(progress_->Mode(), progress_->GetCurrentEpisode(), *node_, progress_->m_currentNodeIndex, fight);
}

MapFight::Outcome MapFight::Prepare(int fight) {
    if (!node_) return Outcome::NoFight;
    if (!PayEntry()) return Outcome::NoEnergy;
    if (IsReward()) {
        CollectRewards();
        if (!node_ || IsReward()) return Outcome::NoFight;
        if (!PayEntry()) return Outcome::NoEnergy;
    }

    MapPosition& place = MapPosition::Current();
    Approach(fight);
    bool isShared = node_->m_nodeType == eNodeType::ALLIANCE_COOP_NODE;  // damage done by others counts
    if (std::exchange(firstTry, {}).node == node_ && IsPlayersOwn() && !isShared) StoreFullHealth();
    MeetOpponents();
    MatchUp match(*node_, place.m_currentFightIndex);
    Robots squad = Squad(match), fighters;
    for (int place : match.DefaultSelection(squad))
        if (place >= 0) fighters.push_back(squad[std::size_t(place)]);
    if (fighters.empty() && std::ranges::count(squad, nullptr) == std::ssize(squad)) return Outcome::NoRobots;
    SetFighters(fighters);
    return Outcome::Ready;
}

void MapFight::SetFighters(const Robots& robots) { PlayedFight::Prepare(robots); }

// If the player chooses between two fights, the hosts speak before the choice, and the robots after it.
void MapFight::Introduce(bool isChosen, Callback<> then) const {
    if (!isChosen) {
        Approach();  // the hosts speak about this map, even if the last fight was elsewhere
        if (std::exchange(announced, {progress_->GetCurrentEpisode(), node_}).node == node_) return then();
    }
    std::size_t fight = isChosen ? std::size_t(MapPosition::Current().m_currentFightIndex) : 0;
    std::vector<NarrationDataDisplay> lines;
    if (node_ && fight < node_->m_nodeFightList.size()) {
        const NodeFight& next = *node_->m_nodeFightList[fight];
        if (isChosen && std::exchange(introduced, &next) == &next) return then();
        lines = PanelMenuNarration::GetNarrationData(next);
    }
    if (IsChoice()) std::erase_if(lines, [isChosen](const auto& line) { return line.IsHost() == isChosen; });
    if (StoryModeManager::Instance().IsExtendedStory())  // tours use the same robots again and again
        std::erase_if(lines, [](const auto& line) { return !said.insert(line.Text).second; });
    PanelMenuNarration::ShowNarration(lines, std::move(then));
}

// Mean difficulty of the opponents' AI, from 0 to 100.
static float DifficultyByItself() {
    const auto& opponents = MapPosition::Current().m_currentFight->m_oppList;
    int sum = 0;
    for (auto& opponent : opponents) sum += Fight::Current().setup.CalculateAIDifficulty(opponent->m_aiDifficulty, 0);
    return opponents.empty() ? 0 : float(sum) / float(opponents.size());
}

float MapFight::ChanceByItself(const Robots& robots) {
    return AutoFight::Chance(robots, MapPosition::Current().m_currentFight->GetAllOpponents(), DifficultyByItself());
}

// The sum of the health, rounded as on the robots' cards.
static int HealthOf(const MapFight::Robots& robots, const ZELTTagTeam& team) {
    int health = 0;
    for (std::size_t i = 0; i < robots.size(); ++i) health += robots[i]->HealthLeft(team.InFight()[i]->health);
    return health;
}

void MapFight::FightByItself(Robots robots, bool isSure) {
    SetFighters(robots);
    Fight& fight = Fight::Current();
    fight.isByItself = true;
    MapEvents::OnFightBeginsByItself();
    Robots opponents = MapPosition::Current().m_currentFight->GetAllOpponents();
    // In matches of several rounds the robots keep no damage, so copies of them fight.
    if (fight.rounds.info.IsBestOfNRoundMatch())
        for (Robots* team : {&robots, &opponents})
            for (auto& robot : *team) robot = Clone(robot);
    const ZELTTagTeam &mine = *fight.teams.PlayerTagTeam(), &theirs = *fight.teams.OpponentTagTeam();
    const int own = HealthOf(robots, mine), others = HealthOf(opponents, theirs);
    const bool isWon = isSure || AutoFight::Run(robots, opponents, DifficultyByItself());
    for (auto& opponent : opponents)
        if (isSure) opponent->SetCurrentHealth(0);
    fight.damageTaken = isWon ? own - HealthOf(robots, mine) : others - HealthOf(opponents, theirs);
    fight.End(isWon);
}
