#include "progression/tutorial/DueLessons.h"

#include "characters/CharacterDetails.h"
#include "characters/Team.h"
#include "progression/tutorial/TutorialProgressionData.h"
#include "save/PlayerData.h"
#include "save/PlayerProgressionData.h"

using PlayerProgress = PlayerProgressionData;

namespace DueLessons {

// The player would miss it in his next fight.
Ptr<CharacterDetails> FindHurtRobot(eTutorial lesson) {
    PlayerData& player = *PlayerData::Instance;
    for (auto& robot : player.GetTopCharacters(int(player.m_ownedCharacters.size())))
        if (robot->m_CurrentHealthFactor <= 0.5f &&
            lesson == (robot->CurrentHealth() > 0 ? eTutorial::HEAL_1 : eTutorial::REVIVE_1))
            return robot;
    return {};
}

eTutorial Repair() {
    for (eTutorial lesson : {eTutorial::REVIVE_1, eTutorial::HEAL_1})
        if (!TutorialProgressionData::HasLearnt(lesson) && FindHurtRobot(lesson)) return lesson;
    return eTutorial::NONE;
}

eTutorial ToTakeUp() {
    auto isOver = [](eTutorial step) {  // its fight has been won without it
        return (step == eTutorial::STORY_1 && TutorialProgressionData::HasLearnt(eTutorial::GAMEPLAY_2)) ||
               (step == eTutorial::STORY_2 && TutorialProgressionData::HasLearnt(eTutorial::GAMEPLAY_3));
    };
    for (eTutorial step : PlayerProgress::Instance->m_tutorial->Left()) {
        if (isOver(step)) continue;
        bool isRepair = step == eTutorial::HEAL_1 || step == eTutorial::REVIVE_1;
        if (isRepair ? bool(FindHurtRobot(step)) : step != eTutorial::LOOT_1 && step != eTutorial::TEAM_1) return step;
    }
    return eTutorial::NONE;
}

bool IsTeamDue() {
    const Team* team = PlayerData::Instance ? PlayerData::Instance->CurrentTeam() : nullptr;
    return team && TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1) &&
           !TutorialProgressionData::HasLearnt(eTutorial::TEAM_1) && TutorialEvents::Tutorial() == eTutorial::NONE &&
           team->m_id != Team::PlayersChoice && team->GetUnlockedSlotCount() > 2;
}

}  // namespace DueLessons
