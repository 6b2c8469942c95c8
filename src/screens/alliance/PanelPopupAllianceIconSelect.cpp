#include "screens/alliance/PanelPopupAllianceIconSelect.h"

#include "alliance/AsyncAlliance.h"
#include "ui/TileList.h"

LAYOUT_CLASS(PanelPopupAllianceIconSelectObject);
LAYOUT_CLASS(PanelPopupAllianceIconSelect);

void PanelPopupAllianceIconSelectObject::EnableIcon(int number, bool selected) {
    _number = number;
    sign->Show(number);
    SelectIcon(selected);
}
void PanelPopupAllianceIconSelectObject::OnButton_Select() { OnIconSelectEvent(_number); }

void PanelPopupAllianceIconSelect::Open(int number, IconCallback callback) {
    auto& popup = PopupManager::Open<PanelPopupAllianceIconSelect>();
    popup._callback = std::move(callback);
    popup.ShowPopup(number);
}

void PanelPopupAllianceIconSelect::ShowPopup(int number) {
    iconIndex = number;
    for (int i = 1; i <= AsyncAlliance::ICON_COUNT; ++i) {
        auto& tile = AddTile(iconObjects, *gridIcons);
        tile.EnableIcon(i, i == number);
        tile.OnIconSelectEvent.Add(this, &PanelPopupAllianceIconSelect::SetIcon);
    }
    gridIcons->Reposition();
    scrollIcons->ResetPosition();
}

void PanelPopupAllianceIconSelect::SetIcon(int number) {
    if (iconIndex > 0) iconObjects[std::size_t(iconIndex - 1)]->SelectIcon(false);
    iconObjects[std::size_t(number - 1)]->SelectIcon(true);
    iconIndex = number;
}

void PanelPopupAllianceIconSelect::OnButton_Select() {
    _callback(iconIndex);
    ClosePopup(true);
}
