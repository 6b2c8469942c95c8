#include "fight/fighter/GuidedFight.h"

#include "fight/events/TutorialEvents.h"
#include "progression/tutorial/TutorialProgressionData.h"
#include "save/PlayerProgressionData.h"

namespace GuidedFight {

bool IsInFirstTutorial() { return TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_1; }
bool IsFirst() {
    return TutorialEvents::Active() && IsInFirstTutorial() &&
           !TutorialProgressionData::HasLearnt(eTutorial::GAMEPLAY_1);
}
bool IsSecond() { return TutorialEvents::Active() && TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_2; }

bool IsBeginner() {
    return PlayerProgressionData::Instance && (!TutorialProgressionData::HasLearnt(eTutorial::GAMEPLAY_3) ||
                                               !TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1));
}

}  // namespace GuidedFight
