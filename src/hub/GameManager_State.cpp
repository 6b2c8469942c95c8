#include "core/LaunchEvents.h"
#include "engine/base/Log.h"
#include "engine/render/Window.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Time.h"
#include "hub/GameManager.h"
#include "progression/alliance/IngameAccess.h"
#include "ui/events/UIManagerEvents.h"
#include "ui/settings/GameSettingsData.h"
#include "ui/settings/QualityLevel.h"

// What a scene has loaded stays: all pictures of the game together take some 150 MB, and the next fight begins sooner.
void GameManager::AttemptChangeState(eGameState newState) {
    if (newState == m_state) return;
    m_state = newState;
    bool saver = m_gameSettingsData->IsBatterySaverOn;
    switch (newState) {
        case eGameState::GAME:
            Window::SetTargetFrameRate(saver ? 30 : 0);  // a desktop's screen may show more than 60
            return UIManagerEvents::OnLoadLevelEvent("_ZeltGame");
        case eGameState::MENU:
            IngameAccess::Instance().ReleaseAccess();  // after a start the one of a fight that was cut off
            // Lists glide better with all pictures, and there is power for them. A processor that draws them itself has
            // better to do than sixty of a menu.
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
