#pragma once
#include "engine/widgets/Widgets.h"

class ItemInfo;
class PanelMenuItemObject;

// A thing to be won, with a mark once the player has it.
class PanelMenuRewardObject : public engine::UIView {
public:
    static PanelMenuRewardObject* Create(SceneObject* parent);  // with its tile, still hidden

    void InitReward(PanelMenuItemObject* item);
    void EnableReward(const ItemInfo& info, bool claimed);
    void DisableReward() { Object().SetActive(false); }
    void ToggleClaimed(bool toggle, bool inactive);  // inactive: greyed out, though not claimed
    PanelMenuItemObject* Item() const { return _item.Get(); }

protected:
    WIDGET(SceneObject, objItem);
    WIDGET(SceneObject, objClaimed);

private:
    Ref<PanelMenuItemObject> _item;
};
