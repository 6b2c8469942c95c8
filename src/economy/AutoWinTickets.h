#pragma once
#include <vector>

#include "economy/ItemCategory.h"
#include "economy/Stock.h"

enum class eDifficulty : int;

// Wins a fight of its difficulty without playing it.
class AutoWinTicket : public StockItem {
public:
    AutoWinTicket() : StockItem(eItemCategory::AUTO_WIN_TICKET) {}
    eDifficulty m_diffType{};
    int m_maxQty = 0, m_partLimit = 0;
    FIELDS_SOME_OF(StockItem, m_diffType, m_maxQty, m_partLimit)
    void InitItem() override;
    ItemInfo Unit() const override;
};
