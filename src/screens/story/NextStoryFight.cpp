#include "screens/story/NextStoryFight.h"

#include <algorithm>
#include <functional>

#include "app/GameManager.h"
#include "characters/CharMasterCollection.h"
#include "characters/TeamSystem.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "economy/XpLevels.h"
#include "fight/tag/ZELTTagManager.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeNode.h"
#include "progression/FightBase.h"
#include "progression/MapPosition.h"
#include "progression/NodeFight.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/tutorial/TutorialProgressionData.h"
#include "save/PlayerData.h"
#include "save/PlayerModeEnergy.h"
#include "save/PlayerProgressionData.h"
#include "screens/home/PanelPopupEnergyInfo.h"
#include "screens/squadselect/MatchUp.h"
#include "screens/story/PanelMenuNarration.h"
#include "screens/story/StoryTitles.h"
#include "ui/UIManager.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelNotificationEvents.h"

static int StoryIndex() { return StoryModeManager::Instance().m_storyIndex; }

NextStoryFight::NextStoryFight() : story_(StoryModeProgressionData::Current()) {
    node_ = story_ ? story_->GetCurrentNode() : nullptr;
    if (!node_) return;
    number_ = story_->m_currentNodeIndex + 1;
    count_ = int(story_->GetCurrentEpisode()->GetDifficulty(story_->m_currentDifficultyIndex).Nodes.size());
}

std::string NextStoryFight::Title() const {
    if (!node_) return {};
    return StoryTitles::Episode(StoryIndex(), story_->m_currentSeasonIndex, story_->m_currentEpisodeIndex);
}

std::string NextStoryFight::Season() const {
    return story_ ? StoryTitles::Season(StoryIndex(), story_->m_currentSeasonIndex) : "";
}

// The first node costs what the episode does. Whoever has lost tries again for nothing.
int NextStoryFight::EnergyCost() const {
    if (!node_) return 0;
    auto* difficulty = story_->GetDifficultyData();
    bool isFirst = story_->m_currentNodeIndex == 0, isPaid = difficulty && difficulty->m_status == eStatus::ACTIVE;
    if (isFirst ? isPaid : story_->GetNodeActive(story_->m_currentNodeIndex)) return 0;
    auto episode = story_->GetCurrentEpisode();
    int own = node_->OverridenTraversalCost();
    return std::max(0, isFirst    ? episode->GetEnergyInit(story_->m_currentDifficultyIndex)
                       : own >= 0 ? own
                                  : episode->TraversalCost);
}

NextStoryFight::Robots NextStoryFight::Opponents() const {
    Robots robots;
    for (std::size_t i = 0; !IsReward() && node_ && i < node_->m_nodeFightList.size(); ++i)
        for (auto& robot : node_->m_nodeFightList[i]->GetCharacterDetails()) robots.push_back(robot);
    return robots;
}

Ptr<CharacterDetails> NextStoryFight::Rival() const {
    if (!story_ || !story_->CurrentRivalCharacterValid()) return {};
    return CharMasterCollection::Instance().GetCharacter(story_->m_currentRivalCharacter, story_->m_currentRivalRarity);
}

bool NextStoryFight::IsChoice() const {
    return node_ && node_->m_nodeType == eNodeType::CHOICE_NODE && node_->m_nodeFightList.size() > 1;
}

bool NextStoryFight::IsReward() const { return node_ && (!node_->HasFight() || node_->m_nodeFightList.empty()); }

std::string NextStoryFight::Difficulty() const {
    return EpisodeDifficulty::GetDifficultyText(eDifficulty(story_ ? story_->m_currentDifficultyIndex : 0));
}

int NextStoryFight::OpenDifficulties() const {
    const STORY_MODE_CONFIG& rules = GameVariables::Instance().StoryModeConfig;
    int levels[] = {0, rules.MediumLevelRequirement, rules.HardLevelRequirement, rules.InsaneLevelRequirement};
    int level = PlayerData::Instance->m_XpLevels->m_CurrentXpLevel, open = 0;
    int count = std::min(int(std::size(levels)), story_->GetCurrentEpisode()->GetValidDifficultyCount());
    while (open < count && levels[open] <= level) ++open;
    return open;
}

bool NextStoryFight::CanChangeDifficulty() const {
    if (!node_ || story_->m_currentNodeIndex > 0 || OpenDifficulties() < 2) return false;
    auto* difficulty = story_->GetDifficultyData();
    bool hasLearnt = PlayerProgressionData::Instance->m_tutorial->GetTutorialComplete(eTutorial::GAMEPLAY_3);
    return hasLearnt && difficulty && difficulty->m_status != eStatus::ACTIVE;
}

void NextStoryFight::ChangeDifficulty() {
    if (!CanChangeDifficulty()) return;
    story_->m_currentDifficultyIndex = (story_->m_currentDifficultyIndex + 1) % OpenDifficulties();
    story_->GetCurrentEpisode()->SetOverrideTraversalCost(story_->m_currentDifficultyIndex);
    *this = {};
}

void NextStoryFight::CollectRewards() {
    for (int i = 0; i < 50 && IsReward(); ++i) {
        story_->HandleStoryModeProgression(true);
        node_ = story_->GetCurrentNode();
    }
}

// The team that the player has built. Before he builds one it is his best robots as they are now: a strong one that is
// badly hurt makes room for another. When too few are fit for the fight all are repaired: nobody is locked out.
NextStoryFight::Robots NextStoryFight::Squad(const MatchUp& match) {
    PlayerData& player = *PlayerData::Instance;
    Team& team = player.m_teamSystem->m_storyModeTeam;
    auto robots = player.GetTopCharacters(int(player.m_ownedCharacters.size()));
    auto isFit = [&](auto& robot) { return match.GetEligible(robot) && robot->m_CurrentHealthFactor >= 0.25f; };
    if (std::ranges::count_if(robots, isFit) < match.PlayerCount())
        for (auto& robot : robots) {
            robot->SetCurrentHealth(robot->m_Health);
            team.KeepHealth(*robot);
        }
    if (team.m_id == Team::PlayersChoice && team.GetNonEmptySlotCount() > 0) return team.GetCharacters();
    std::ranges::stable_sort(robots, std::greater(), [&](auto& robot) {
        return std::pair(match.GetEligible(robot), robot->m_CharRating * robot->m_CurrentHealthFactor);
    });
    robots.resize(std::min(robots.size(), std::size_t(team.GetUnlockedSlotCount())));
    std::vector<SquadInfo> infos;
    for (auto& robot : robots) infos.push_back(robot->Info());
    team.SetCharactersForSlots(eGameMode::STORY_MODE, infos, "");
    return team.GetCharacters();
}

// What an earlier try has taken from the opponents stays taken.
void NextStoryFight::CarryOverHealth(const Robots& opponents) {
    for (std::size_t i = 0; i < opponents.size(); ++i)
        opponents[i]->SetCurrentHealth(
            float(story_->GetOpponentHealth(story_->m_currentNodeIndex, MapPosition::FightIndex(), int(i))));
}

// Only a single fight knows who meets whom.
static void SetClassBonuses(const FightBase& fight, const NextStoryFight::Robots& squad) {
    auto opponents = fight.GetAllOpponents();
    bool single = FightBase::GetFightSingle(fight.m_fightType) && !opponents.empty();
    CharacterDetails::CalculatePlayerClassBonusStat_1v1(squad, single ? opponents[0] : nullptr);
    for (auto& opponent : opponents)
        CharacterDetails::CalculateOpponentClassBonusStat_1v1(opponent, single ? squad[0] : nullptr);
}

bool NextStoryFight::PayEntry() {
    int cost = EnergyCost();
    auto* energy = PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::DEFAULT);
    if (cost > 0 && !energy->AttemptConsumeEnergy(cost)) {
        PanelPopupEnergyInfo::Open();
        return false;
    }
    if (cost > 0) PanelMenuPlayerEvents::OnEnergyConsumeEvent(cost, eEnergyMode::DEFAULT);
    if (auto* difficulty = story_->GetDifficultyData()) difficulty->m_status = eStatus::ACTIVE;
    story_->SetNodeActive(story_->m_currentNodeIndex);
    return true;
}

bool NextStoryFight::Begin(int fight, Callback<> enter) {
    PlayerData::Instance->m_XpLevels->CacheXpLevelUp();
    if (UIManager::Instance->GetGameplayTutorialActive(true)) {
        NextStoryFight().Introduce(true, std::move(enter));
        return true;
    }
    Outcome outcome = NextStoryFight().Prepare(fight);
    if (outcome == Outcome::NoRobots) PanelNotificationTextEvents::AttemptShowText(Localize("k_UI_NO_ROBOTS"), 3);
    if (outcome != Outcome::Ready) return false;
    GameManager& hub = *GameManager::Instance;
    UIManager::Instance->ShowSquadSelect(
        eGameMode::STORY_MODE, hub.m_currentEpisode, eDifficulty(MapPosition::Difficulty()),
        PlayerData::Instance->CurrentTeam()->GetCharacters(), *hub.m_episodeNode, hub.m_currentFightIndex,
        [](const Robots& robots) {
            SetFighters(robots);
            NextStoryFight().Introduce(true, [] { GameManager::Instance->AttemptChangeState(eGameState::GAME); });
        });
    return true;
}

NextStoryFight::Outcome NextStoryFight::Prepare(int fight) {
    if (!node_) return Outcome::NoFight;
    if (!PayEntry()) return Outcome::NoEnergy;
    if (IsReward()) {
        CollectRewards();
        if (!node_) return Outcome::NoFight;
        if (!PayEntry()) return Outcome::NoEnergy;
    }

    GameManager& hub = *GameManager::Instance;
    hub.m_gameMode = eGameMode::STORY_MODE;
    hub.m_currentEpisode = story_->GetCurrentEpisode();
    hub.m_episodeNode = node_;
    node_->SetFights(story_->m_currentNodeIndex);
    hub.m_currentFightIndex = std::clamp(fight, 0, int(node_->m_nodeFightList.size()) - 1);
    hub.m_currentFight = node_->m_nodeFightList[std::size_t(hub.m_currentFightIndex)]->m_fight;
    CarryOverHealth(hub.m_currentFight->GetAllOpponents());
    MatchUp match(*node_, hub.m_currentFightIndex);
    Robots squad = Squad(match), fighters;
    for (int place : match.DefaultSelection(squad))
        if (place >= 0) fighters.push_back(squad[std::size_t(place)]);
    if (fighters.empty() && std::ranges::count(squad, nullptr) == std::ssize(squad)) return Outcome::NoRobots;
    SetFighters(fighters);
    return Outcome::Ready;
}

void NextStoryFight::SetFighters(const Robots& robots) {
    GameManager& hub = *GameManager::Instance;
    if (!robots.empty()) SetClassBonuses(*hub.m_currentFight, robots);
    hub.MyZELTTagManager().InitPlayerTagTeam(robots, "Player1");
    hub.MyZELTTagManager().InitOpponentTagTeam(hub.m_currentFight->GetAllOpponents(), "Player2");
}

// Of a choice the hosts speak before it is made, and the robots behind it.
void NextStoryFight::Introduce(bool isChosen, Callback<> then) const {
    std::size_t fight = isChosen ? std::size_t(MapPosition::FightIndex()) : 0;
    std::vector<NarrationDataDisplay> lines;
    if (node_ && fight < node_->m_nodeFightList.size())
        lines = PanelMenuNarration::GetNarrationData(*node_->m_nodeFightList[fight]);
    if (IsChoice()) std::erase_if(lines, [isChosen](const auto& line) { return line.IsHost() == isChosen; });
    PanelMenuNarration::ShowNarration(lines, std::move(then));
}
