#include "screens/home/PanelMenuHomeGameServices.h"

#include "online/frontend/AsyncGameManager.h"
#include "online/frontend/AsyncSocialLogin.h"
#include "screens/events/PanelMenuObjectivesEvents.h"
#include "ui/UIManager.h"

LAYOUT_CLASS(PanelMenuHomeGameServices);

void PanelMenuHomeGameServices::ResetServices() {
    StopAllRoutines();
    TweenScale::Begin(&widgetToggle->Object(), 0, 0.1f);
    TweenAlpha::Begin(&widgetToggle->Object(), 0, 0);
    SetActive(widgetToggle, false);
}

Routine PanelMenuHomeGameServices::DelayedToggleServices() {
    constexpr float Folds = 0.15f, Stays = 1.8f;
    SetActive(widgetToggle, true);
    TweenScale::Begin(&widgetToggle->Object(), Folds, 1.0f);
    TweenAlpha::Begin(&widgetToggle->Object(), Folds, 1);
    co_await RealSeconds(Stays);
    TweenScale::Begin(&widgetToggle->Object(), Folds, 0.1f);
    TweenAlpha::Begin(&widgetToggle->Object(), Folds, 0);
    co_await RealSeconds(Folds);
    SetActive(widgetToggle, false);
}

void PanelMenuHomeGameServices::OnButton_GameServices() {
    if (!AsyncGameManager::Instance || !AsyncGameManager::CheckNetworkAvailable()) return;
    if (AsyncSocialLogin::IsLinked()) RestartRoutine("DelayedToggleServices", DelayedToggleServices());
    else AsyncGameManager::Instance->SocialLogin().Begin();
}
void PanelMenuHomeGameServices::OnButton_Achievements() {
    UIManager::Instance->ShowObjectives(eObjectivesState::ACHIEVEMENTS);
}
void PanelMenuHomeGameServices::OnButton_LogOut() { AsyncGameManager::Instance->SocialLogin().Begin(); }
