#include "fight/fighter/GuidedFight.h"

#include "fight/events/TutorialEvents.h"
#include "progression/tutorial/TutorialManager.h"
#include "progression/tutorial/TutorialProgressionData.h"
#include "save/PlayerProgressionData.h"

namespace {

bool IsTutorialDone(eTutorial tutorial) {
    const PlayerProgressionData* progress = PlayerProgressionData::Instance;
    return progress && progress->m_tutorial && progress->m_tutorial->GetTutorialComplete(tutorial);
}

}  // namespace

namespace GuidedFight {

bool IsInFirstTutorial() { return TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_1; }
bool IsFirst() { return TutorialEvents::Active() && IsInFirstTutorial() && !IsTutorialDone(eTutorial::GAMEPLAY_1); }
bool IsSecond() { return TutorialEvents::Active() && TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_2; }

bool IsBeginner() {
    return PlayerProgressionData::Instance &&
           (!TutorialManager::IsComplete(eTutorial::GAMEPLAY_3) || !TutorialManager::IsComplete(eTutorial::UPGRADE_1));
}

}  // namespace GuidedFight
