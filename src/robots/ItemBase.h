#pragma once
#include <string>
#include <string_view>

enum class eItemCategory : int;

// What every catalogue definition of an item has.
class ItemBase {
public:
    explicit ItemBase(eItemCategory category = {}) : m_ItemCategory(category) {}
    virtual ~ItemBase() = default;
    virtual void InitItem() {}  // fills what follows from other fields

    eItemCategory m_ItemCategory;
    std::string m_ItemKey;  // "heal_revive_kit.heal_kit_xl", as the log calls it; the store asks for its ProductId
    bool IsMoney() const;
    bool IsRobot() const;

    static int GetItemOrder(eItemCategory category);  // of item lists; 99 for what has no place in them

protected:
    ItemBase(const ItemBase&) = default;
    ItemBase& operator=(const ItemBase&) = default;
    void SetKey(std::string_view name, std::string_view second = {});
};
