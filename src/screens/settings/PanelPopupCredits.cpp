#include "screens/settings/PanelPopupCredits.h"

#include "ui/widgets/RollTableCredit.h"

LAYOUT_CLASS(PanelPopupCredits);

void PanelPopupCredits::Open() {
    auto& popup = PopupManager::Open<PanelPopupCredits>();
    popup.Object().GetOrAdd<RollTableCredit>()->Roll(*popup.scrollCredits);
}
