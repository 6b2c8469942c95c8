#include "economy/OwnedItem.h"

Event<const ItemInfo&, int, int> OwnedItem::OnItemDebitEvent, OwnedItem::OnItemCreditEvent;

void OwnedItem::ClearItem() {
    m_Timer = {};
    m_ItemID.clear();
    m_Name.clear();
}

ItemInfo OwnedItem::Info() const { return ItemInfo(m_eCategory, 0); }

void OwnedItem::SetQuantity(int quantity) {
    int before = std::exchange(quantity_, quantity);
    if (quantity < before) OnItemDebitEvent(Info(), quantity, before - quantity);
    else OnItemCreditEvent(Info(), quantity, quantity - before);
}
