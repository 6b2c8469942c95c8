#pragma once
#include <string>

#include "economy/ItemTypes.h"

// What every catalogue definition of an item has.
class ItemBase {
public:
    explicit ItemBase(eItemCategory category = eItemCategory::NONE) : m_ItemCategory(category) {}
    virtual ~ItemBase() = default;
    virtual void ClearItem() { m_ItemKey.clear(); }
    virtual void InitItem() {}  // fills what follows from other fields

    eItemCategory m_ItemCategory;
    std::string m_ItemKey;

protected:
    ItemBase(const ItemBase&) = default;
    ItemBase& operator=(const ItemBase&) = default;
};
