#include "screens/loot/PanelMenuLootSelectObject.h"

#include "config/Localization.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInventory.h"
#include "player/items/Warehouse.h"
#include "screens/items/ItemLook.h"
#include "screens/loot/PanelMenuLootEvents.h"

LAYOUT_CLASS(PanelMenuLootSelectObject);

void PanelMenuLootSelectObject::InitLoot(UIScrollView& scrollView) {
    mScrollBase = &scrollView;
    auto* area = Get<UICollider>();
    area->OnPress.Add(this, &PanelMenuLootSelectObject::OnPress);
    area->OnDrag.Add(this, &PanelMenuLootSelectObject::OnDrag);
}

void PanelMenuLootSelectObject::EnableLoot(const LootSelectData& data) {
    _id = data.Type, _count = data.Count;
    auto gacha = Warehouse::Instance().MyGachaWarehouse->GetGachaReference(_id);
    if (gacha) ItemLook::ShowLoot(*spriteCase, spriteCaseMark.Get(), gacha->Picture());
    labelName->SetText(Localize("k_LOOT_" + std::string(NameOf(_id))));
    objCount->SetActive(_count > 1);
    labelCount->SetText(FormatText("x{0}", _count));
    spriteCount->SetWidth(labelCount->PrintedSize().x + 28);
    Object().SetActive(true);
}

void PanelMenuLootSelectObject::DisableLoot() {
    _id = GachaType::MAX, _count = 0;
    Object().SetActive(false);
}

void PanelMenuLootSelectObject::OnButton_Select() { PanelMenuLootEvents::OnLootSelectEvent(_id); }

void PanelMenuLootSelectObject::OnPress(bool pressed) {
    if (pressed == mPressed) return;
    mPressed = pressed;
    if (mScrollBase) mScrollBase->Press(pressed);
    mScroll = nullptr;
    if (!pressed && std::exchange(_drag, false)) PanelMenuLootEvents::OnAttemptLootDragEvent(this, false);
}

void PanelMenuLootSelectObject::OnDrag(glm::vec2 delta) {
    if (_drag) return;
    if (mScroll) return mScroll->Drag(delta);
    glm::vec2 way = UITouch::Current().position - UITouch::Current().start;
    if (std::abs(way.x) < std::abs(way.y)) {
        mScroll = mScrollBase;
        return;
    }
    _drag = true;
    PanelMenuLootEvents::OnAttemptLootDragEvent(this, true);
}
