#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "core/Saved.h"
#include "engine/base/Event.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/items/ItemInfo.h"
#include "player/items/Thing.h"

// Something that the player owns: one unit in the stash, or an item with data of its own.
class OwnedItem {
public:
    explicit OwnedItem(eItemCategory category) : m_eCategory(category) {}
    explicit OwnedItem(const Thing& thing) : m_eCategory(thing.category), m_Thing(thing), quantity_(1) {}
    virtual ~OwnedItem() = default;
    virtual ItemInfo Info() const;                 // one unit; category NONE if lists never show it
    virtual int MaxQuantity() const { return 0; }  // how many the player has room for
    std::string Pack() const;
    void LoadData(std::string_view text);
    virtual void Saved(TextRecord::Fields& text);

    int Quantity() const { return quantity_; }
    void SetQuantity(int quantity);
    void AddQuantity(int count) { SetQuantity(quantity_ + count); }
    void ConsumeQuantity(int count) { SetQuantity(count < quantity_ ? quantity_ - count : 0); }
    QVAsyncTimer& MyTimer() { return m_Timer; }
    const QVAsyncTimer& MyTimer() const { return m_Timer; }

    eItemCategory m_eCategory;
    Thing m_Thing;
    QVAsyncTimer m_Timer;

    // The arguments are the item, its new quantity, and the difference.
    static Event<const ItemInfo&, int, int> OnItemDebitEvent, OnItemCreditEvent;
    static void TellChange(int before, int now, const std::function<ItemInfo()>& item);

protected:
    int quantity_ = 0;
};
