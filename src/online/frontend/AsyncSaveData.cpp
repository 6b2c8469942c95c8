#include "online/frontend/AsyncSaveData.h"

#include "app/GameManager.h"
#include "config/Localization.h"
#include "online/backend/OBException.h"
#include "online/frontend/AsyncErrorHandler.h"
#include "online/records/QV_GlobalInventory.h"
#include "online/records/QV_Login.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncInventory.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncSavedData.h"
#include "save/PlayerSaveData.h"
#include "ui/events/UIManagerEvents.h"

using S = QV_AsyncMultiplayer;

static bool IsLocalSavePlayers() {
    return GameManager::Instance && S::Instance && S::Instance->player &&
           PlayerSaveData::Instance->IsDataBelongsTo(S::Instance->player.Get());
}

AsyncSaveData::AsyncSaveData() {
    QV_AsyncSavedData::OnGetUserSavedDataSuccessEvent.Add(this, &AsyncSaveData::OnFetched);
    QV_AsyncSavedData::OnGetUserSavedDataFailureEvent.Add(this, &AsyncSaveData::OnFetchFailed);
}

void AsyncSaveData::OnFetched(const TextMap& data) {
    if (UIManagerEvents::InitializationComplete) return;
    LoadCatalogue();
    if (!data.empty() || !GameManager::Instance) return;
    PlayerSaveData::Instance->BeginAnew();
    PushLocalSave();
}

void AsyncSaveData::OnFetchFailed() {
    if (UIManagerEvents::InitializationComplete) return;
    const QV_Login& login = *S::Instance->player->login;
    if (S::IsNewProfile || (login.prev_qv_version == login.qv_version && IsLocalSavePlayers())) return LoadCatalogue();
    AsyncErrorHandler::SendMessage(OBException::ServerError, Localize("k_POP_ERROR_MISC"), "serverError",
                                   AsyncErrorHandler::AsyncErrorTypes::serverError);
}

// Its answer leads on to the player's items, and so to the end of the start.
void AsyncSaveData::LoadCatalogue() {
    Ptr<QV_GlobalInventory> catalogue = QV_AsyncInventory::Instance->GlobalInventory();
    if (catalogue->Count() == 0) QV_AsyncInventory::Instance->LoadGlobalInventory("");
}
void AsyncSaveData::PushLocalSave() {
    if (IsLocalSavePlayers()) PlayerSaveData::Instance->SyncToServer();
}
