#include "fight/fighter/GuidedFight.h"

#include "fight/events/TutorialEvents.h"
#include "save/PlayerProgressionData.h"

namespace GuidedFight {

bool IsInFirstTutorial() { return TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_1; }
bool IsFirst() {
    return TutorialEvents::Active() && IsInFirstTutorial() && !PlayerProgressionData::HasLearnt(eTutorial::GAMEPLAY_1);
}
bool IsSecond() { return TutorialEvents::Active() && TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_2; }

bool IsBeginner() {
    return PlayerProgressionData::Instance && (!PlayerProgressionData::HasLearnt(eTutorial::GAMEPLAY_3) ||
                                               !PlayerProgressionData::HasLearnt(eTutorial::UPGRADE_1));
}

}  // namespace GuidedFight
