#include "app/LocalProfileHost.h"

#include "app/GameManager.h"
#include "online/service/QV_AsyncMultiplayer.h"

void LocalProfileHost::Start() {
    engine::DateTime now = engine::DateTime::Now();
    QV_AsyncMultiplayer::OnCurrentTimeSuccessEvent(now.UnixSeconds(), now, "");
    GameManager::IsLocalProfile = true;
    GameManager::Instance->InitializationComplete(true);
}
