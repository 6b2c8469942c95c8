#include "screens/alliance/PanelPopupAllianceEdit.h"

#include "online/clan/QV_Clan.h"
#include "online/service/QV_SignedIn.h"
#include "screens/alliance/AllianceActions.h"

LAYOUT_CLASS(PanelPopupAllianceEdit);

void PanelPopupAllianceEdit::Open() {
    auto& popup = PopupManager::Open<PanelPopupAllianceEdit>();
    popup.form->Load(*QV_SignedIn::Clan());
}

void PanelPopupAllianceEdit::OnButton_Update() {
    if (form->Check()) AllianceActions::Edit(form->Attributes(), {this, [this] { ClosePopup(true); }});
}
