#pragma once
#include <string>
#include <string_view>

enum class eItemCategory : int;

class ItemBase {
public:
    explicit ItemBase(eItemCategory category = {}) : m_ItemCategory(category) {}
    virtual ~ItemBase() = default;
    virtual void InitItem() {}

    eItemCategory m_ItemCategory;
    std::string m_ItemKey;  // name in logs, such as "heal_revive_kit.heal_kit_xl"; the store uses ItemInfo::ProductId
    bool IsMoney() const;
    bool IsRobot() const;

    static int GetItemOrder(eItemCategory category);  // position in item lists; 99 for a category that has none

protected:
    ItemBase(const ItemBase&) = default;
    ItemBase& operator=(const ItemBase&) = default;
    void SetKey(std::string_view name, std::string_view second = {});
};
