#include "alliance/IngameAccess.h"
#include "core/LaunchEvents.h"
#include "engine/base/Log.h"
#include "engine/render/Window.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Time.h"
#include "hub/GameManager.h"
#include "ui/events/UIManagerEvents.h"
#include "ui/settings/GameSettingsData.h"
#include "ui/settings/QualityLevel.h"

void GameManager::AttemptChangeState(eGameState newState) {
    if (newState == m_state) return;
    m_state = newState;
    bool saver = m_gameSettingsData->IsBatterySaverOn;
    switch (newState) {
        case eGameState::GAME:
            // 0: no limit, as a desktop's screen may have more than 60 frames a second.
            Window::SetTargetFrameRate(saver ? 30 : 0);
            return UIManagerEvents::OnLoadLevelEvent("_ZeltGame");
        case eGameState::MENU:
            IngameAccess::Instance().ReleaseAccess();  // a fight that was interrupted may still hold the lock
            // The lowest quality is for slow machines, so 30 frames a second are enough.
            Window::SetTargetFrameRate(saver || QualityLevel::m_iQualityLevel == 0 ? 30 : 0);
            UIManagerEvents::OnLoadLevelEvent("_Menu");
            return Settings::Save();
        case eGameState::INITIALIZATION:
            Log::Info("GameManager", "everything loaded after {:.2f} s", Time::Wall() - m_intitalLoadingTime);
            LaunchEvents::OnLoaded(float(Time::Wall()) - m_intitalLoadingTime);
            m_intitalLoadingTime = float(Time::Wall());
            return UIManagerEvents::OnLoadLevelEvent("_Initialization");
        default:
            return;
    }
}
