#include "economy/AutoWinTickets.h"

#include "progression/MatchTypes.h"

void AutoWinTicket::InitItem() { SetKey(NameOf(m_diffType)); }
ItemInfo AutoWinTicket::Unit() const {
    ItemInfo info(m_ItemCategory, Number(m_diffType), 0);
    info.QuantityMax = m_maxQty;  // with a season pass too
    return info;
}
