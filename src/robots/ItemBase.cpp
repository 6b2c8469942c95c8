#include "robots/ItemBase.h"

#include <algorithm>

#include "core/ItemCategory.h"

bool ItemBase::IsMoney() const { return m_ItemCategory == eItemCategory::CURRENCY; }
bool ItemBase::IsRobot() const { return m_ItemCategory == eItemCategory::CHARACTERS; }

int ItemBase::GetItemOrder(eItemCategory category) {
    using enum eItemCategory;
    static constexpr eItemCategory order[] = {ITEM_BUNDLE,
                                              CHARACTERS,
                                              GACHA,
                                              GACHA_SHARDS,
                                              CURRENCY,
                                              CHAR_RANKUP_MATERIAL,
                                              CHAR_LEVELUP_MATERIAL,
                                              BOOSTS,
                                              HEAL_REVIVE_KIT,
                                              ENERGY_REFILLS,
                                              XP,
                                              OVERDRIVE_MATERIAL,
                                              SKILL_MATERIAL_SMASH,
                                              SKILL_MATERIAL_STEAL,
                                              SKILL_MATERIAL_STYLE,
                                              ALLIANCE_HEAL_REVIVE_KIT,
                                              AUTO_WIN_TICKET,
                                              MAX,  // not used
                                              ALLIANCE_POINT_MULTIPLIER};
    auto place = std::ranges::find(order, category);
    return place == std::end(order) || category == MAX ? 99 : int(place - order);
}

void ItemBase::SetKey(std::string_view name, std::string_view second) {
    m_ItemKey = fmt::format("{}.{}{}{}", NameOf(m_ItemCategory), name, second.empty() ? "" : ".", second);
    for (char& c : m_ItemKey) c = char(c >= 'A' && c <= 'Z' ? c + 32 : c);
}
