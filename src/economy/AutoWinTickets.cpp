#include "economy/AutoWinTickets.h"

#include "economy/Catalogue.h"
#include "economy/Warehouse.h"

void AutoWinTicket::InitItem() { SetKey(NameOf(m_diffType)); }

void AutoWinTicketCollection::Initialize() {
    Catalogue::Load("ItemCollections/AutoWinTicket/AutoWinTicketCollection.txt", *this, m_autoWinTicketCollection);
}

Ptr<AutoWinTicket> AutoWinTicketCollection::GetAutoWinTicket(eDifficulty difficulty) const {
    return Catalogue::Find(m_autoWinTicketCollection, [&](auto& ticket) { return ticket.m_diffType == difficulty; });
}

OwnedAutoWinTicket::OwnedAutoWinTicket(eDifficulty difficulty)
    : OwnedItem(eItemCategory::AUTO_WIN_TICKET),
      m_AutoWinTicket(Warehouse::Instance().MyAutoWinTicketCollection->GetAutoWinTicket(difficulty)) {
    if (m_AutoWinTicket) return;
    m_AutoWinTicket = Make<AutoWinTicket>();  // of a difficulty that the catalogue has lost
    m_AutoWinTicket->m_diffType = difficulty;
}

ItemInfo OwnedAutoWinTicket::Info() const {
    ItemInfo info(m_eCategory, Number(m_AutoWinTicket->m_diffType), 0);
    info.QuantityMax = MaxQuantity();
    return info;
}

int OwnedAutoWinTicket::MaxQuantity() const { return m_AutoWinTicket->m_maxQty; }
void OwnedAutoWinTicket::ClearItem() { OwnedItem::ClearItem(), m_AutoWinTicket = Make<AutoWinTicket>(); }
