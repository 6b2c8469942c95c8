#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/base/Event.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/items/ItemInfo.h"
#include "player/items/Thing.h"

// An entry of what the player owns: a unit in the stash, or something with a life of its own. Others watch what comes
// and goes through the two events; reading a save raises none.
class OwnedItem {
public:
    explicit OwnedItem(eItemCategory category) : m_eCategory(category) {}
    explicit OwnedItem(const Thing& thing) : m_eCategory(thing.category), m_Thing(thing), quantity_(1) {}
    virtual ~OwnedItem() = default;
    virtual ItemInfo Info() const;                 // of one unit; its category is NONE for what is never listed
    virtual int MaxQuantity() const { return 0; }  // how many the player has room for
    virtual std::string Pack() const;              // "quantity|end of its timer"
    virtual void LoadData(std::string_view text);

    int Quantity() const { return quantity_; }
    void SetQuantity(int quantity);
    void AddQuantity(int count) { SetQuantity(quantity_ + count); }
    void ConsumeQuantity(int count) { SetQuantity(count < quantity_ ? quantity_ - count : 0); }
    QVAsyncTimer& MyTimer() { return m_Timer; }
    const QVAsyncTimer& MyTimer() const { return m_Timer; }

    eItemCategory m_eCategory;
    Thing m_Thing;  // of what is held by the unit
    QVAsyncTimer m_Timer;

    // the item, its new quantity, and by how much that fell or rose
    static Event<const ItemInfo&, int, int> OnItemDebitEvent, OnItemCreditEvent;
    static void TellChange(int before, int now, const std::function<ItemInfo()>& item);

private:
    int quantity_ = 0;
};
