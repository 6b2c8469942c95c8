#include "screens/loot/PanelMenuLootStashObject.h"

#include "config/Localization.h"
#include "economy/OwnedItem.h"
#include "economy/StashInventory.h"
#include "engine/widgets/Layout.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/loot/PanelMenuLootEvents.h"

LAYOUT_CLASS(PanelMenuLootStashObject);

void PanelMenuLootStashObject::InitStash() {
    itemObject = &Layout::Make<PanelMenuItemObject>(*objItem);
    if (itemObject) itemObject->ToggleInput(false);
    DisableStash();
}

void PanelMenuLootStashObject::DisableStash() {
    _index = _indexStash = -1;
    _stashItem = nullptr;
    Object().SetActive(false);
}

void PanelMenuLootStashObject::EnableStash(int index, const StashItemInfo& entry) {
    _index = index, _indexStash = entry.Index, _stashItem = entry.Item;
    if (!_stashItem || !itemObject) return DisableStash();
    itemObject->EnableItem(entry.Info);
    Object().SetActive(true);
    ValidStash(true, true);
    SelectStash(false, true);
    RestartRoutine("DelayedUpdateStash", DelayedUpdateStash());
}

void PanelMenuLootStashObject::SelectStash(bool select, bool instant) {
    _selected = select;
    TweenAlpha::Begin(&spriteSelected->Object(), instant ? 0 : 0.125f, select ? 1 : 0);
}

void PanelMenuLootStashObject::ValidStash(bool valid, bool instant) {
    float part = valid ? 1 : 0;
    TweenColor::Begin(&spriteSelected->Object(), instant ? 0 : 0.125f, Color{1, part, part, _selected ? 1.0f : 0.0f});
}

Routine PanelMenuLootStashObject::DelayedUpdateStash() {
    while (_stashItem->m_Timer.UpdateTime() > 0) {
        labelTime->SetText(_stashItem->m_Timer.TimeStr());
        co_await RealSeconds(1);
    }
    labelTime->SetText(Localize("k_EXPIRED"));
}

void PanelMenuLootStashObject::OnButton_Select() { PanelMenuLootEvents::OnLootStashSelectEvent(_index, _indexStash); }
