#include "hub/AsyncSaveData.h"

#include "config/Localization.h"
#include "hub/GameManager.h"
#include "online/backend/Ask.h"
#include "online/records/ItemCalls.h"
#include "online/records/QV_Login.h"
#include "online/records/QV_Player.h"
#include "online/records/SavedDataCalls.h"
#include "online/service/AsyncErrorHandler.h"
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
    PushLocalSave();
}

void AsyncSaveData::OnFetchFailed(const OBException& error) {
    if (UIManagerEvents::InitializationComplete) return;
    const bool hasNone = error.err_str == "E_STORAGE_NO_STATE" || error.err_code == GetSavedData::Nothing;
    if (hasNone) return OnFetched({});
    const QV_Login& login = *S::Instance->player->login;
    if (S::IsNewProfile || (login.prev_qv_version == login.qv_version && IsLocalSavePlayers())) return LoadCatalogue();
    if (error.err_code != OBException::ServerError) S::TellFailure(error);  // server errors were shown already
    AsyncErrorHandler::OnAsyncNetworkErrorEvent(AsyncErrorHandler::AsyncErrorTypes::serverError,
                                                Localize("k_POP_ERROR_MISC"));
}

void AsyncSaveData::LoadCatalogue() {
    AskService(GetCatalogue(), {this, [](auto&) {
                                    QV_AsyncInventory::Instance->LoadUserInventory();
                                    if (GameManager::Instance) GameManager::Instance->OnInitializationCompleted();
                                }});
}
void AsyncSaveData::PushLocalSave() {
    if (IsLocalSavePlayers()) PlayerSaveData::Instance->SyncToServer();
}
