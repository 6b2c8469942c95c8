#include "hub/LastProgress.h"

#include <chrono>
#include <thread>

#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"
#include "hub/GameManager.h"
#include "online/backend/QV_SignedIn.h"
#include "platform/manager/ProjectManager.h"
#include "save/PlayerSaveData.h"

void SendLastProgress() {
    const bool isElsewhere = ProjectManager::IsServiceShared() && QV_SignedIn::IsInitialized();
    // Not during a fight, which would go on while this waits.
    if (!isElsewhere || GameManager::State() != eGameState::MENU) return;
    PlayerSaveData::Instance->Save(SaveTo::ServiceNow);
    const double patience = Time::Wall() + 2;
    while (PlayerSaveData::Instance->IsSending() && Time::Wall() < patience) {
        engine::Frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
}
