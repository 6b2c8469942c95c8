#include "screens/nodemap/MapFight.h"

#include <algorithm>
#include <set>
#include <string>

#include "config/Localization.h"
#include "core/PerRun.h"
#include "engine/base/Random.h"
#include "engine/widgets/Layout.h"
#include "fight/fighter/Contender.h"
#include "fight/match/AutoFight.h"
#include "fight/match/Fight.h"
#include "fight/match/FightInfo.h"
#include "fight/match/FightSetup.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "hub/GameManager.h"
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
#include "progression/StoryModeManager.h"
#include "progression/mapfight/EntryFee.h"
#include "progression/mapfight/FreeRepair.h"
#include "progression/mapfight/OpponentHealth.h"
#include "progression/mapfight/ProposedTeam.h"
#include "progression/tutorial/LessonEvents.h"
#include "robots/CharacterDetails.h"
#include "save/PlayerSaveData.h"
#include "screens/frame/UIManager.h"
#include "screens/home/PanelPopupEnergyInfo.h"
#include "screens/squad/PanelMenuSquadListObject.h"
#include "screens/squadselect/PanelMenuSquadSelectEvents.h"
#include "screens/story/PanelMenuNarration.h"
#include "ui/PopUpBase.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/TutorialEvents.h"

// Tells the player that an unexpected robot fights for them in this one fight.
class PanelPopupSurpriseFight : public PopUpBase {
public:
    static bool Open(const Ptr<CharacterDetails>& robot, Callback<> seen);  // returns false if the popup can't be shown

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

bool MapFight::Collect(MapProgress& progress, const EpisodeNode& node) {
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

MapFight::Robots MapFight::Squad(const MatchUp& match) const {
    if (auto lent = PlayedMap::NodesFight()->MakeLentRobot()) return {lent};
    if (FreeRepair::IsDue(match)) FreeRepair::RepairAll();
    ProposedTeam::Gather(*progress_, match);
    return PlayerData::Instance->m_teamSystem->GetTeam(progress_->Mode())->GetCharacters();
}

// Forgets the energy that was paid for a map when another save is loaded, because it must not be given back there.
[[maybe_unused]] static const bool forgetsEntry = (PlayerSaveData::OnAdoptedEvent.Add(&EntryFee::Forget), true);

bool MapFight::CanPayEntry() const {
    const bool can = EntryFee::CanPay(*this);
    if (!can)
        PanelPopupEnergyInfo::Open(
            PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(progress_->Mode())->m_eModeType);
    return can;
}
bool MapFight::PayEntry() const {
    const bool can = CanPayEntry();
    if (can) EntryFee::Pay(*this);
    return can;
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

// Opens the page where the player chooses robots for the fight. The opponents speak only after it, because the player
// may still turn back there.
void MapFight::ShowSquad() {
    const MapPosition& place = MapPosition::Current();
    UIManager::Instance->ShowSquadSelect(
        {place.m_gameMode, place.m_currentEpisode, eDifficulty(PlayedMap::DifficultyIndex()),
         PlayerData::Instance->CurrentTeam()->GetCharacters(), place.m_episodeNode, place.m_currentFightIndex,
         [](const Robots& robots) {
             LessonEvents::OnFightEntered();
             // An early fight of the story is guided, even if no tutorial has led the player to it.
             bool isStory = MapPosition::Mode() == eGameMode::STORY_MODE;
             if (isStory && !TutorialEvents::Active()) UIManager::Instance->GetGameplayTutorialActive(true);
             if (TutorialEvents::Active())
                 // A tutorial may bring new opponents, which also get only the health that is left.
                 OpponentHealth::Restore(MapPlace());
             SetFighters(robots);
             MapFight().Introduce(true, [] { GameManager::Instance->AttemptChangeState(eGameState::GAME); });
         }});
}

void MapFight::Approach(int fight) const {
    PlayedMap::Enter(progress_->Mode(), progress_->GetCurrentEpisode(), *node_, fight);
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
    // The opponents at a cooperative node keep the damage that other players have done.
    bool isShared = node_->m_nodeType == eNodeType::ALLIANCE_COOP_NODE;
    if (EntryFee::TakeFirstTry(*node_) && IsPlayersOwn() && !isShared) OpponentHealth::StoreFull(*this);
    OpponentHealth::Restore(*this);
    MatchUp match(*node_, place.m_currentFightIndex);
    Robots squad = Squad(match), fighters;
    for (int place : match.DefaultSelection(squad))
        if (place >= 0) fighters.push_back(squad[std::size_t(place)]);
    if (fighters.empty() && std::ranges::count(squad, nullptr) == std::ssize(squad)) return Outcome::NoRobots;
    SetFighters(fighters);
    return Outcome::Ready;
}

void MapFight::SetFighters(const Robots& robots) { PlayedFight::Prepare(robots); }

struct Told {
    KnownNode announced;  // the choice between two fights for which the show's hosts have already spoken
    const NodeFight* introduced = nullptr;
    std::set<std::string> said;  // lines that were spoken on tours (additional stories) since the program started
};
static PerRun<Told> told;

// If the player chooses between two fights, the show's hosts speak before the choice, and the robots after it.
void MapFight::Introduce(bool isChosen, Callback<> then) const {
    if (!isChosen) {
        Approach();  // the show's hosts speak about this map, even if the last fight was elsewhere
        if (std::exchange(told.announced, Known()) == Known()) return then();
    }
    std::size_t fight = isChosen ? std::size_t(MapPosition::Current().m_currentFightIndex) : 0;
    std::vector<NarrationDataDisplay> lines;
    if (node_ && fight < node_->m_nodeFightList.size()) {
        const NodeFight& next = *node_->m_nodeFightList[fight];
        if (isChosen && std::exchange(told.introduced, &next) == &next) return then();
        lines = PanelMenuNarration::GetNarrationData(next);
    }
    if (IsChoice()) std::erase_if(lines, [isChosen](const auto& line) { return line.IsHost() == isChosen; });
    // Tours use the same robots again and again, so each line is shown only once.
    if (StoryModeManager::Instance().IsExtendedStory())
        std::erase_if(lines, [](const auto& line) { return !told.said.insert(line.Text).second; });
    PanelMenuNarration::ShowNarration(lines, std::move(then));
}

static float DifficultyByItself() {
    const auto& opponents = MapPosition::Current().m_currentFight->m_oppList;
    int sum = 0;
    for (auto& opponent : opponents) sum += Fight::Current().setup.CalculateAIDifficulty(opponent->m_aiDifficulty, 0);
    return opponents.empty() ? 0 : float(sum) / float(opponents.size());
}

float MapFight::ChanceByItself(const Robots& robots) {
    return AutoFight::Chance(robots, MapPosition::Current().m_currentFight->GetAllOpponents(), DifficultyByItself());
}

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
