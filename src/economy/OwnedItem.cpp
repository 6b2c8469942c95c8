#include "economy/OwnedItem.h"

#include "characters/GameParts.h"
#include "core/TextRecord.h"

Event<const ItemInfo&, int, int> OwnedItem::OnItemDebitEvent, OwnedItem::OnItemCreditEvent;

void OwnedItem::ClearItem() {
    m_Timer = {};
    m_ItemID.clear();
    m_Name.clear();
}

ItemInfo OwnedItem::Info() const { return {}; }

void OwnedItem::SetQuantity(int quantity) {
    int before = std::exchange(quantity_, quantity);
    const auto& event = quantity < before ? OnItemDebitEvent : OnItemCreditEvent;
    if (event.HasHandlers() && !GameParts::ReadingSave::Now()) event(Info(), quantity, std::abs(quantity - before));
}

std::string OwnedItem::Pack() const { return TextRecord::Join("|", quantity_, m_Timer.m_TimeInSeconds); }

void OwnedItem::LoadData(std::string_view text) {
    int quantity = quantity_;
    TextRecord::Load(text, "|", quantity, m_Timer.m_TimeInSeconds);
    SetQuantity(quantity);
}
