#include "player/items/OwnedItem.h"

#include "core/SaveChanges.h"
#include "core/TextRecord.h"
#include "player/items/ItemFamily.h"

Event<const ItemInfo&, int, int> OwnedItem::OnItemDebitEvent, OwnedItem::OnItemCreditEvent;

ItemInfo OwnedItem::Info() const { return ItemFamily::Unit(m_Thing); }

void OwnedItem::SetQuantity(int quantity) {
    int before = std::exchange(quantity_, quantity);
    TellChange(before, quantity, [this] { return Info(); });
}

void OwnedItem::TellChange(int before, int now, const std::function<ItemInfo()>& item) {
    const auto& event = now < before ? OnItemDebitEvent : OnItemCreditEvent;
    if (event.HasHandlers() && !ReadingSave::Now()) event(item(), now, std::abs(now - before));
}

std::string OwnedItem::Pack() const { return TextRecord::Pack(*this, "|"); }
void OwnedItem::LoadData(std::string_view text) { TextRecord::Load(text, *this, "|"); }
void OwnedItem::Saved(TextRecord::Fields& text) { text(quantity_, m_Timer.m_TimeInSeconds); }
