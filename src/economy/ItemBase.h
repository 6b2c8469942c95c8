#pragma once
#include <string>
#include <string_view>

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

    static int GetItemOrder(eItemCategory category);  // of item lists; 99 for what has no place in them

protected:
    ItemBase(const ItemBase&) = default;
    ItemBase& operator=(const ItemBase&) = default;
    // "heal_revive_kit.heal_kit_xl": under this key the store knows the item.
    template <class... Names>
    void SetKey(Names... names) {
        m_ItemKey = NameOf(m_ItemCategory);
        ((m_ItemKey += '.', m_ItemKey += names), ...);
        for (char& c : m_ItemKey) c = char(c >= 'A' && c <= 'Z' ? c + 32 : c);
    }
};
