#pragma once
#include <vector>

#include "economy/OwnedItem.h"
#include "economy/StoreItem.h"
#include "progression/MatchTypes.h"

// Wins a fight of its difficulty without playing it.
class AutoWinTicket : public StoreItem {
public:
    AutoWinTicket() : StoreItem(eItemCategory::AUTO_WIN_TICKET) {}
    eDifficulty m_diffType = eDifficulty::EASY;
    int m_maxQty = 0, m_partLimit = 0;
    FIELDS_SOME_OF(StoreItem, m_diffType, m_maxQty, m_partLimit)
    void InitItem() override;
};

class AutoWinTicketCollection {
public:
    std::vector<Ptr<AutoWinTicket>> m_autoWinTicketCollection;
    FIELDS(m_autoWinTicketCollection)
    void Initialize();
    Ptr<AutoWinTicket> GetAutoWinTicket(eDifficulty difficulty) const;
};

class OwnedAutoWinTicket : public OwnedItem {
public:
    explicit OwnedAutoWinTicket(eDifficulty difficulty);
    Ptr<AutoWinTicket> m_AutoWinTicket;
    ItemInfo Info() const override;
    int MaxQuantity() const override;
    void ClearItem() override;
};
