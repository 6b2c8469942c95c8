#include "app/GameManager.h"
#include "engine/scene/Time.h"
#include "fight/fighter/AnimationController.h"
#include "fight/match/ZELTLevelManager.h"

void ZELTLevelManager::OnGameEnd(AnimationController* winner, AnimationController*, bool bFromPauseMenu) {
    if (bFromPauseMenu) ResumePollingNotifications();
    bForceServerSave = false;
    bPlayerWonForQVA = winner && winner->playerNum == 1;
    if (GameManager* game = GameManager::Instance.Get())
        game->m_fightTime = float(Time::Unscaled()) - game->m_fightTime;
}

void ZELTLevelManager::ResumePollingNotifications() {}
