#include "screens/settings/PanelPopupCredits.h"

#include "ui/UISounds.h"
#include "ui/widgets/RollTableCredit.h"

LAYOUT_CLASS(PanelPopupCredits);

void PanelPopupCredits::Open() {
    if (!PopupManager::Instance) return;
    UISounds::Play("Popup");
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupCredits>("PanelPopupCredits", "", {});
    if (popup) popup->Object().GetOrAdd<RollTableCredit>()->Roll(*popup->scrollCredits);
}
