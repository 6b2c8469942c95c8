#include "economy/ItemBase.h"

#include "economy/ItemCategory.h"

#include <array>

bool ItemBase::IsMoney() const { return m_ItemCategory == eItemCategory::CURRENCY; }
bool ItemBase::IsRobot() const { return m_ItemCategory == eItemCategory::CHARACTERS; }

int ItemBase::GetItemOrder(eItemCategory category) {
    // by category, from NONE on
    static constexpr std::array<int, 24> order = {99, 1,  6,  5,  4,  8,  7,  2,  3,  9,  0,  10,
                                                  11, 12, 14, 15, 13, 16, 99, 99, 99, 99, 99, 18};
    auto index = std::size_t(Number(category));
    return index < order.size() ? order[index] : 99;
}

void ItemBase::SetKey(std::string_view name, std::string_view second) {
    m_ItemKey = fmt::format("{}.{}{}{}", NameOf(m_ItemCategory), name, second.empty() ? "" : ".", second);
    for (char& c : m_ItemKey) c = char(c >= 'A' && c <= 'Z' ? c + 32 : c);
}
