#include "ui/panels/PanelPopupTitleShot.h"

#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupTitleShot);

void PanelPopupTitleShot::ShowPopup(eFightType) { UISounds::Play("Popup"); }
