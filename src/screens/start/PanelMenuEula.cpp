#include "core/LaunchEvents.h"
#include "engine/resources/Seats.h"
#include "engine/resources/Settings.h"
#include "hub/AsyncGameManager.h"
#include "online/frontend/AsyncSocialLogin.h"
#include "platform/manager/ProjectManager.h"
#include "screens/frame/UIManager.h"
#include "screens/start/PanelPopupEula.h"
#include "ui/PanelBase.h"
#include "ui/PopupManager.h"
#include "ui/events/FightSoundEvents.h"

// Shown at the very first start: the player can read the terms, and must accept them.
class PanelMenuEula : public PanelBase {
public:
    HANDLER(OnButton_Select1) { CallPopup("k_EULA_TERMS_BUT", "k_EULA_TERMS_DESC"); }
    HANDLER(OnButton_Select2) { CallPopup("k_EULA_ENDUSER_BUT", "k_EULA_ENDUSER_DESC"); }
    HANDLER(OnButton_Select3) { CallPopup("k_EULA_PRIVACY_BUT", "k_EULA_PRIVACY_DESC"); }
    HANDLER(OnButton_Accept);
    HANDLER(OnButton_Social) {  // signs in players who already have an account from another machine
        if (AsyncGameManager::Instance) AsyncGameManager::Instance->SocialLogin().Begin();
    }

    void Start() override;

private:
    WIDGET(SceneObject, m_ContinueBtn);
    WIDGET(SceneObject, buttonSocial);

    void CallPopup(const char* title, const char* body) { PanelPopupEula::Open(title, body); }
    Routine DelayedDestroy();
};

LAYOUT_CLASS(PanelMenuEula);

void PanelMenuEula::Start() {
    buttonSocial->SetActive(ProjectManager::IsServiceShared() && !Seats::IsVisitor());
    FightSoundEvents::OnLoadAudioGroups("Audio_Startup");
    FightSoundEvents::OnPlayAudio(eAudioSource::AMBIENT, "Arena_Crowd", false, 0);
}

void PanelMenuEula::OnButton_Accept() {
    m_ContinueBtn->SetActive(false);
    StartRoutine("DelayedDestroy", DelayedDestroy());
}

Routine PanelMenuEula::DelayedDestroy() {
    co_await Seconds(0.95f);
    Settings::SetInt("EulaAccepted", 1);
    LaunchEvents::OnTermsAccepted();
    co_await Seconds(0.5f);
    Destroy(&Object());
}
