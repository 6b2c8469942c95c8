#include "progression/tutorial/DueLessons.h"

#include <algorithm>

#include "core/GameTypes.h"
#include "fight/match/FightForm.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "player/TutorialProgressionData.h"
#include "progression/EpisodeNode.h"
#include "progression/NodeFight.h"
#include "progression/PlayerProgressionData.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/CharacterDetails.h"

using PlayerProgress = PlayerProgressionData;

namespace DueLessons {

// The strongest robot that is knocked out (for REVIVE_1), or has at most half of its health (for HEAL_1).
Ptr<CharacterDetails> FindHurtRobot(eTutorial lesson) {
    PlayerData& player = *PlayerData::Instance;
    for (auto& robot : player.AllCharacters())
        if (float left = robot->HealthFactor(eGameMode::STORY_MODE);
            left <= 0.5f && lesson == (left > 0 ? eTutorial::HEAL_1 : eTutorial::REVIVE_1))
            return robot;
    return {};
}

// A knocked out robot can't fight at all, so it comes before a damaged one.
eTutorial Repair() {
    for (eTutorial lesson : {eTutorial::REVIVE_1, eTutorial::HEAL_1})
        if (!TutorialProgressionData::HasLearnt(lesson) && FindHurtRobot(lesson)) return lesson;
    return eTutorial::NONE;
}

void HasRepaired(bool revived) {
    if (!PlayerProgress::Instance) return;
    const eTutorial lesson = revived ? eTutorial::REVIVE_1 : eTutorial::HEAL_1;
    PlayerProgress::Instance->m_tutorial->SetTutorialComplete(lesson);
    PlayerProgress::Instance->m_tutorial->SetTakenUp(lesson);
}

static std::vector<Ptr<CharacterDetails>> RobotsFor(const NodeFight& fight, bool isSingle) {
    PlayerData& player = *PlayerData::Instance;
    Team& team = player.m_teamSystem->m_storyModeTeam;
    if (auto lent = fight.MakeLentRobot()) return {lent};
    if (!isSingle) return player.AllCharacters();
    return team.m_id == Team::PlayersChoice ? team.GetCharacterListForTeam()
                                            : player.GetTopCharacters(team.GetUnlockedSlotCount());
}

bool ShowsClasses(const NodeFight& fight) {
    const bool isSingle = FightForm::GetFightSingle(fight.m_fightType);
    const auto robots = RobotsFor(fight, isSingle);
    return std::ranges::any_of(fight.GetCharacterDetails(), [&](auto& opponent) {
        auto edge = [&](auto& robot) {
            return CharacterDetails::checkClassBonus(robot->m_characterColors, opponent->m_characterColors);
        };
        auto beats = [&](auto& robot) { return robot->IsFit() && edge(robot) > 0; };
        auto isBeaten = [&](auto& robot) { return edge(robot) < 0; };
        return std::ranges::any_of(robots, beats) ||
               (isSingle && !robots.empty() && std::ranges::all_of(robots, isBeaten));
    });
}

static bool ShowsClassesNext() {
    const StoryModeProgressionData* story = StoryModeProgressionData::Current();
    const EpisodeNode* node = story ? story->GetCurrentNode() : nullptr;
    return node && node->HasFight() && !node->m_nodeFightList.empty() && ShowsClasses(*node->m_nodeFightList[0]);
}

bool CanTakeUp(eTutorial lesson) {
    using enum eTutorial;
    switch (lesson) {
        case STORY_1:  // the player may have won this lesson's fight without the lesson
            return !TutorialProgressionData::HasLearnt(GAMEPLAY_2);
        case STORY_2:
            return !TutorialProgressionData::HasLearnt(GAMEPLAY_3);
        case STORY_3:
            return ShowsClassesNext();
        case UPGRADE_1:
            return !PlayerData::Instance->GetUpgradedCharacter();
        case HEAL_1:
        case REVIVE_1:
            return bool(FindHurtRobot(lesson));
        default:
            return lesson != LOOT_1;
    }
}

eTutorial ToTakeUp() {
    const auto& left = PlayerProgress::Instance->m_tutorial->Left();
    auto next = std::ranges::find_if(left, CanTakeUp);
    return next == left.end() ? eTutorial::NONE : *next;
}

// A robot that rests after a versus fight can't join.
static bool CanSomebodyJoin(Team& team) {
    auto members = team.GetCharacterListForTeam();
    return std::ranges::any_of(PlayerData::Instance->m_ownedCharacters, [&](auto& entry) {
        return !entry.second->OnCoolDown() && std::ranges::find(members, entry.second->m_character) == members.end();
    });
}

// The lesson on teams comes when the player first builds a team, in any mode. There needn't be an empty slot, only a
// robot that could join.
bool IsTeamDue() {
    Team* team = PlayerData::Instance ? PlayerData::Instance->CurrentTeam() : nullptr;
    return team && TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1) &&
           !TutorialProgressionData::HasLearnt(eTutorial::TEAM_1) && TutorialEvents::Tutorial() == eTutorial::NONE &&
           team->m_id != Team::PlayersChoice && team->GetUnlockedSlotCount() > 2 && CanSomebodyJoin(*team);
}

}  // namespace DueLessons
