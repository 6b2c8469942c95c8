#pragma once
#include "engine/widgets/Widgets.h"

class OwnedItem;
class PanelMenuItemObject;
struct StashItemInfo;

// A thing in the stash: until when it is there, and whether it is chosen to be sold or taken back.
class PanelMenuLootStashObject : public engine::UIView {
public:
    void InitStash();  // once, after it was made
    void EnableStash(int index, const StashItemInfo& entry);
    void DisableStash();
    void SelectStash(bool select, bool instant);
    void ValidStash(bool valid, bool instant);  // false: there is no room for it
    const Ptr<OwnedItem>& StashItem() const { return _stashItem; }

    HANDLER(OnButton_Select);

protected:
    WIDGET(SceneObject, objItem);
    WIDGET(UISprite, spriteSelected);
    WIDGET(UILabel, labelTime);

private:
    Routine DelayedUpdateStash();
    Ref<PanelMenuItemObject> itemObject;
    int _index = -1, _indexStash = -1;
    Ptr<OwnedItem> _stashItem;
    bool _selected = false;
};
