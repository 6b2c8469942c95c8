#include "screens/rewards/PanelMenuRewardObject.h"

#include "engine/widgets/Layout.h"
#include "screens/items/PanelMenuItemObject.h"

LAYOUT_CLASS(PanelMenuRewardObject);

PanelMenuRewardObject* PanelMenuRewardObject::Create(SceneObject* parent) {
    auto& tile = Layout::Make<PanelMenuRewardObject>(*parent);
    tile.InitReward(&Layout::Make<PanelMenuItemObject>(*tile.objItem));
    tile.DisableReward();
    return &tile;
}

void PanelMenuRewardObject::InitReward(PanelMenuItemObject* item) {
    _item = item;
    if (item) item->InitItem(true);
}

void PanelMenuRewardObject::EnableReward(const ItemInfo& info, bool claimed) {
    if (_item) _item->EnableItem(info);
    ToggleClaimed(claimed, false);
    Object().SetActive(true);
}

void PanelMenuRewardObject::ToggleClaimed(bool toggle, bool inactive) {
    objClaimed->SetActive(toggle);
    if (_item) _item->SetInactive(toggle || inactive);
}
