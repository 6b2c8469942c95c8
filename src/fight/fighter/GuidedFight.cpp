#include "fight/fighter/GuidedFight.h"

#include "engine/scene/Loop.h"
#include "player/TutorialProgressionData.h"
#include "ui/events/TutorialEvents.h"

namespace {
const bool tutorialResets = (engine::OnReset([] {
                                 TutorialEvents::_tutorialActive = false;
                                 TutorialEvents::_tutorial = eTutorial::NONE;
                                 TutorialEvents::tutorialCS = eTutorialControlState::NONE;
                             }),
                             true);
}  // namespace

namespace GuidedFight {

bool IsInFirstTutorial() { return TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_1; }
bool IsFirst() {
    return TutorialEvents::Active() && IsInFirstTutorial() &&
           !TutorialProgressionData::HasLearnt(eTutorial::GAMEPLAY_1);
}
bool IsSecond() { return TutorialEvents::Active() && TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_2; }

bool IsBeginner() {
    return TutorialProgressionData::Instance && (!TutorialProgressionData::HasLearnt(eTutorial::GAMEPLAY_3) ||
                                                 !TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1));
}

}  // namespace GuidedFight
