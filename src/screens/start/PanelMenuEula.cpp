#include "screens/start/PanelMenuEula.h"

#include "app/LaunchEvents.h"
#include "engine/resources/Settings.h"
#include "fight/events/FightSoundEvents.h"
#include "screens/start/PanelPopupEula.h"
#include "ui/UIManager.h"

LAYOUT_CLASS(PanelMenuEula);

bool PanelMenuEula::isEulaEnable = false;

void PanelMenuEula::Start() {
    FightSoundEvents::OnLoadAudioGroups("Audio_Startup");
    FightSoundEvents::OnPlayAudio(eAudioSource::AMBIENT, "Arena_Crowd", false, 0);
}

void PanelMenuEula::CompleteEnablePanel() { isEulaEnable = true; }

void PanelMenuEula::OnButton_Select1() { CallPopup("k_EULA_TERMS_BUT", "k_EULA_TERMS_DESC"); }
void PanelMenuEula::OnButton_Select2() { CallPopup("k_EULA_ENDUSER_BUT", "k_EULA_ENDUSER_DESC"); }
void PanelMenuEula::OnButton_Select3() { CallPopup("k_EULA_PRIVACY_BUT", "k_EULA_PRIVACY_DESC"); }

void PanelMenuEula::CallPopup(const char* title, const char* body) { PanelPopupEula::Open(title, body); }

void PanelMenuEula::OnButton_Accept() {
    m_ContinueBtn->SetActive(false);
    StartRoutine("DelayedDestroy", DelayedDestroy());
}

Routine PanelMenuEula::DelayedDestroy() {
    co_await Seconds(0.5f);
    co_await Seconds(0.45f);
    Settings::SetInt("EulaAccepted", 1);  // the screens' owner waits for it, and brings up the loading panel
    isEulaEnable = false;
    LaunchEvents::OnTermsAccepted();
    co_await Seconds(0.5f);
    Destroy(&Object());
}
