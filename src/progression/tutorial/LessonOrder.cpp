#include "progression/tutorial/LessonOrder.h"

#include <algorithm>
#include <optional>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/GameTypes.h"
#include "core/PerRun.h"
#include "core/ProgressionTypes.h"
#include "core/SaveChanges.h"
#include "engine/base/Random.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/Team.h"
#include "player/TeamSystem.h"
#include "player/TutorialProgressionData.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/TimedGachaManager.h"
#include "player/items/XpLevels.h"
#include "progression/PlayerProgressionData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/tutorial/DueLessons.h"

namespace {

TutorialProgressionData& LessonSteps() { return *PlayerProgressionData::Instance->m_tutorial; }
bool IsFirstStory() { return !StoryModeManager::Instance().IsExtendedStory(); }

bool IsPlaceDone(int episode, int node) {
    auto story = PlayerProgressionData::Instance->GetStoryModeData(-1);
    return story->GetNodeStatus(-1, 0, episode, 0, node) >= eStatus::COMPLETED;
}

bool HoldsLootCase() {
    const auto& held = PlayerData::Instance->m_PlayerInventory->m_ItemsInventory->m_OwnedGachaInventory;
    return std::ranges::any_of(held, [](const auto& entry) { return entry.second->Quantity() > 0; });
}

}  // namespace

// A guided fight whose node in the story has already been won is marked as learnt, and never played.
eTutorial LessonOrder::FightToGuide(bool askedInMenu) {
    TutorialProgressionData& steps = LessonSteps();
    const bool isFirstStory = IsFirstStory();
    auto isDue = [&](eTutorial step, int episode, int node) {
        if (steps.GetTutorialComplete(step)) return false;
        if (!isFirstStory || !IsPlaceDone(episode, node)) return true;
        steps.SetTutorialComplete(step);
        return false;
    };
    if (isDue(eTutorial::GAMEPLAY_1, 0, 0)) return eTutorial::GAMEPLAY_1;
    if (isDue(eTutorial::GAMEPLAY_2, 1, 0))
        return askedInMenu && steps.GetTutorialComplete(eTutorial::LOOT_1) ? eTutorial::GAMEPLAY_2 : eTutorial::NONE;
    if (isFirstStory && isDue(eTutorial::GAMEPLAY_3, 1, 1) && askedInMenu) return eTutorial::GAMEPLAY_3;
    return eTutorial::NONE;
}

// Only nodes of the default story count, even while the player is on a tour.
void LessonOrder::MarkLearnt() {
    const PlayerData& player = *PlayerData::Instance;
    TutorialProgressionData& steps = LessonSteps();
    if (!steps.GetTutorialComplete(eTutorial::GAMEPLAY_1)) return;
    // The lesson on loot cases gives two robots, so a player who has as many doesn't need it.
    if (player.m_ownedCharacters.size() >= 2) steps.SetTutorialComplete(eTutorial::LOOT_1);
    if (IsPlaceDone(1, 0)) steps.SetTutorialComplete(eTutorial::STORY_1);
    if (IsPlaceDone(1, 1)) steps.SetTutorialComplete(eTutorial::STORY_2);
    if (IsPlaceDone(3, 0)) steps.SetTutorialComplete(eTutorial::STORY_3);
    if (!steps.GetTutorialComplete(eTutorial::GAMEPLAY_3) || steps.GetTutorialComplete(eTutorial::UPGRADE_1)) return;
    bool playedOn = IsPlaceDone(1, 2);
    if (playedOn || player.GetUpgradedCharacter()) steps.SetTutorialComplete(eTutorial::UPGRADE_1);
    for (eTutorial step : {eTutorial::HEAL_1, eTutorial::REVIVE_1})
        if (playedOn) steps.SetTutorialComplete(step);
    TimedGachaManager::UpdateTimeGacha();  // the free loot cases wait for the lesson UPGRADE_1
}

void LessonOrder::MarkAfterUpdate() {
    auto mark = [](eTutorial step, bool done) {
        if (done) LessonSteps().SetTutorialComplete(step);
        return done || LessonSteps().GetTutorialComplete(step);
    };
    if (!PlayerData::Instance->m_XpLevels->levelUpModes.empty()) return;
    const bool isFirstStory = IsFirstStory();
    if (!mark(eTutorial::LOOT_1, PlayerData::Instance->m_ownedCharacters.size() >= 2)) return;
    if (!mark(eTutorial::STORY_1, isFirstStory && IsPlaceDone(1, 0))) return;
    mark(eTutorial::STORY_2, isFirstStory && IsPlaceDone(1, 1));
}

eTutorial LessonOrder::Next() {
    static constexpr std::pair<eTutorial, eTutorial> lessonAfter[] = {{eTutorial::GAMEPLAY_1, eTutorial::LOOT_1},
                                                                      {eTutorial::GAMEPLAY_1, eTutorial::STORY_1},
                                                                      {eTutorial::GAMEPLAY_2, eTutorial::STORY_2},
                                                                      {eTutorial::GAMEPLAY_3, eTutorial::UPGRADE_1},
                                                                      {eTutorial::UPGRADE_1, eTutorial::STORY_3}};
    TutorialProgressionData& steps = LessonSteps();
    eTutorial due = eTutorial::NONE;
    for (auto [before, lesson] : lessonAfter)
        if (due == eTutorial::NONE && steps.GetTutorialComplete(before) && !steps.GetTutorialComplete(lesson))
            due = lesson;
    // The lesson on classes also leads to the next loot case. A player who already has a loot case can take up the
    // lesson later.
    if (due == eTutorial::STORY_3 && HoldsLootCase()) steps.SetLeft(due), due = eTutorial::NONE;
    if (due == eTutorial::STORY_3 && !DueLessons::CanTakeUp(due)) due = eTutorial::NONE;
    // Repairs are taught in the menu, because right before the next fight the player would have to turn back.
    if (due == eTutorial::NONE && steps.GetTutorialComplete(eTutorial::UPGRADE_1)) due = DueLessons::Repair();
    return due;
}

eCharacterNames LessonOrder::SecondRobot() {
    static PerRun<std::optional<eCharacterNames>> drawn;
    const TUTORIAL_DATA& tutorial = GameVariables::Instance().TutorialData;
    const std::vector<eCharacterNames>& some = tutorial.FTUERandomCharList;
    if (!tutorial.GiveRandomFTUECharacter || some.empty()) return tutorial.TutorialChar_2_2;
    if (!drawn.has_value()) drawn = Random::Game.Pick(some);
    return drawn.value();
}

// Gives the robots of the first two loot cases to a player who has passed the lesson on loot cases and lacks them,
// because nobody can play without a robot.
void LessonOrder::GiveFirstRobots() {
    PlayerData& player = *PlayerData::Instance;
    const std::size_t owned = player.m_ownedCharacters.size();
    if (!LessonSteps().GetTutorialComplete(eTutorial::LOOT_1) || owned >= 2) return;
    const TUTORIAL_DATA& tutorial = GameVariables::Instance().TutorialData;
    std::vector<RewardItem> robots{{SecondRobot(), tutorial.Tutorial_CharRarity_2}};
    if (owned == 0) robots.emplace(robots.begin(), tutorial.TutorialChar_2_1, tutorial.Tutorial_CharRarity_2);
    RewardAnalyser::ProcessRewardList(robots);
    for (GachaType unopened : {GachaType::FTUE1, GachaType::FTUE2}) player.m_PlayerInventory->RemoveGacha(unopened, 1);
    RewardAnalyser::CacheRewards(eGameMode::MAX,
                                 Localize(owned == 0 ? "k_UI_FIRST_ROBOTS_TITLE" : "k_UI_SECOND_ROBOT_TITLE"),
                                 Localize(owned == 0 ? "k_UI_FIRST_ROBOTS_INFO" : "k_UI_SECOND_ROBOT_INFO"), robots);
    std::vector<SquadInfo> squad;
    for (const auto& [key, robot] : player.m_ownedCharacters)
        squad.emplace_back(robot->m_CharacterName, robot->m_RarityType);
    Team& team = player.m_teamSystem->m_storyModeTeam;
    team.SetTeamEditable(true);
    team.SetCharactersForSlots(eGameMode::STORY_MODE, squad, "");
    SaveChanges::Write(SaveTo::Disk);
}
