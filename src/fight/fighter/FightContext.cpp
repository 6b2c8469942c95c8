#include "fight/fighter/FightContext.h"

#include "app/GameManager.h"
#include "config/GameVariables.h"
#include "fight/FightTypes.h"
#include "fight/events/TutorialEvents.h"
#include "fight/match/FightSetup.h"
#include "fight/match/InitBaseGame.h"
#include "fight/tag/ZELTTagManager.h"
#include "progression/FightInfo.h"
#include "progression/tutorial/TutorialManager.h"
#include "progression/tutorial/TutorialProgressionData.h"
#include "save/PlayerProgressionData.h"

namespace {

bool IsTutorialDone(eTutorial tutorial) {
    const PlayerProgressionData* progress = PlayerProgressionData::Instance;
    return progress && progress->m_tutorial && progress->m_tutorial->GetTutorialComplete(tutorial);
}

}  // namespace

namespace FightContext {

GameManager* Game() { return GameManager::Instance.Get(); }
ZELTTagManager& Teams() { return ZELTTagManager::Current(); }
const GameVariables& Rules() { return GameVariables::Instance(); }

eFightType FightType() { return FightSetup::Current().fightType; }
eMatchType MatchType() { return FightSetup::Current().matchType; }
bool IsTitleFight() {
    eFightType type = FightType();
    return type == eFightType::FIGHT_1v1_TITLE || type == eFightType::FIGHT_TAG_TITLE ||
           type == eFightType::FIGHT_3v3_TAG_TITLE;
}

bool IsInFirstTutorial() { return TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_1; }
bool IsFirstGuidedFight() {
    return TutorialEvents::Active() && IsInFirstTutorial() && !IsTutorialDone(eTutorial::GAMEPLAY_1);
}
bool IsSecondGuidedFight() { return TutorialEvents::Active() && TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_2; }

bool IsBeginner() {
    return PlayerProgressionData::Instance &&
           (!TutorialManager::IsComplete(eTutorial::GAMEPLAY_3) || !TutorialManager::IsComplete(eTutorial::UPGRADE_1));
}

bool IsDecidedBy(eRobotType winner) {
    InitBaseGame* scene = InitBaseGame::Instance();
    bool isOneOfMany = scene && scene->m_fightInfo && scene->m_fightInfo->IsBestOfNRoundMatch();
    return !isOneOfMany || scene->checkBestOfNWinlooseCondition(winner) != eRobotType::NONE;
}

}  // namespace FightContext
