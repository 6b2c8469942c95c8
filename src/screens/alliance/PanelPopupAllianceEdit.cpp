#include "screens/alliance/PanelPopupAllianceEdit.h"

#include "online/clan/QV_Clan.h"
#include "online/service/QV_SignedIn.h"
#include "screens/alliance/AllianceActions.h"
#include "screens/alliance/AllianceForm.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupAllianceEdit);

void PanelPopupAllianceEdit::Open() {
    if (!PopupManager::Instance) return;
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupAllianceEdit>("PanelPopupAllianceEdit", "", {});
    if (!popup) return;
    UISounds::Play("Popup");
    popup->form->Load(*QV_SignedIn::Clan());
}

void PanelPopupAllianceEdit::OnButton_Update() {
    if (!InTransition() && form->Check())
        AllianceActions::Edit(form->Attributes(), {this, [this] { ClosePopup(true); }});
}
