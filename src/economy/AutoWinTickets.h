#pragma once
#include <vector>

#include "economy/ItemTypes.h"
#include "economy/Stock.h"
#include "progression/MatchTypes.h"

// Wins a fight of its difficulty without playing it.
class AutoWinTicket : public StockItem {
public:
    AutoWinTicket() : StockItem(eItemCategory::AUTO_WIN_TICKET) {}
    eDifficulty m_diffType = eDifficulty::EASY;
    int m_maxQty = 0, m_partLimit = 0;
    FIELDS_SOME_OF(StockItem, m_diffType, m_maxQty, m_partLimit)
    void InitItem() override;
    ItemInfo Unit() const override;
};
