#include "screens/alliance/PanelPopupAllianceEdit.h"

#include "online/clan/QV_AsyncClan.h"
#include "online/clan/QV_Clan.h"
#include "online/frontend/AsyncAllianceNotices.h"
#include "online/service/QV_SignedIn.h"
#include "screens/alliance/AllianceForm.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupAllianceEdit);

void PanelPopupAllianceEdit::Open() {
    if (!PopupManager::Instance) return;
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupAllianceEdit>("PanelPopupAllianceEdit", "", {});
    if (!popup) return;
    UISounds::Play("Popup");
    popup->form->Load(*QV_SignedIn::Clan());
    QV_AsyncClan::OnClanUpdateSuccessEvent.Add(popup, [popup](auto&&...) { popup->ClosePopup(true); });
}

void PanelPopupAllianceEdit::OnButton_Update() {
    if (InTransition() || !form->Check()) return;
    AsyncAllianceNotices::Wait(AsyncAlliance::AllianceAPIs::UpdateClanInfo);
    QV_AsyncClan::Instance->UpdateClan(form->Attributes(), "updatingclan");
}
