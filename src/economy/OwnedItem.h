#pragma once
#include <string>

#include "economy/ItemInfo.h"
#include "engine/base/Event.h"
#include "plugins/QVAsyncTimer.h"

// An entry of what the player owns. Others watch its quantity through the two events.
class OwnedItem {
public:
    explicit OwnedItem(eItemCategory category) : m_eCategory(category) {}
    virtual ~OwnedItem() = default;
    virtual void ClearItem();
    virtual ItemInfo Info() const;  // of one unit

    int Quantity() const { return quantity_; }
    void SetQuantity(int quantity);
    QVAsyncTimer& MyTimer() { return m_Timer; }
    const QVAsyncTimer& MyTimer() const { return m_Timer; }

    eItemCategory m_eCategory;
    std::string m_ItemID, m_Name;
    QVAsyncTimer m_Timer;

    // the item, its new quantity, and by how much that fell or rose
    static Event<const ItemInfo&, int, int> OnItemDebitEvent, OnItemCreditEvent;

private:
    int quantity_ = 0;
};
