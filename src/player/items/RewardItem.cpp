#include "player/items/RewardItem.h"

#include "core/ItemCategory.h"
#include "core/TextRecord.h"

RewardItem::RewardItem(eCurrency currency, int amount)
    : RewardItem(eItemCategory::CURRENCY, int(currency), -1, amount) {}
RewardItem::RewardItem(eCharacterNames robot, eRarity rarity, int count)
    : RewardItem(eItemCategory::CHARACTERS, int(robot), int(rarity), count) {}

bool RewardItem::IsMoneyOrXp() const { return IsMoney() || m_ItemCategory == eItemCategory::XP; }

bool RewardItem::Equals(const RewardItem& other) const {
    return m_ItemCategory == other.m_ItemCategory && m_subType1 == other.m_subType1 && m_subType2 == other.m_subType2;
}

bool RewardItem::Matches(const RewardItem& other) const {
    return m_ItemCategory == other.m_ItemCategory && (m_subType1 < 0 || m_subType1 == other.m_subType1) &&
           (m_subType2 < 0 || m_subType2 == other.m_subType2);
}

std::string RewardItem::Pack() const { return TextRecord::Pack(*this, "7;"); }
void RewardItem::Load(std::string_view data) { TextRecord::Load(data, *this, "7;"); }
void RewardItem::Saved(TextRecord::Fields& text) {
    text(m_ItemCategory, m_subType1, m_subType2, m_quantity, m_probability);
}

RewardItem RewardItem::FromItemName(std::string_view name, int quantity) {
    std::vector<std::string> parts = engine::Split(name, '`');
    if (parts.size() != 3) return {};
    return {ParseEnum(parts[0], eItemCategory::NONE), ParseInt(parts[1]), ParseInt(parts[2]), quantity};
}
