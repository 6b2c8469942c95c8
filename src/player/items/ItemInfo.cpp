#include "player/items/ItemInfo.h"

#include "core/ItemCategory.h"
#include "engine/base/Text.h"
#include "player/items/Gacha.h"
#include "player/items/ItemFamily.h"
#include "player/items/RewardItem.h"
#include "player/store/BundleTypes.h"

namespace {

// An amount, such as money, becomes one item with that value. Other items are counted.
void Describe(ItemInfo& info, int quantity, bool loyaltyIsAnAmount) {
    info.Quantity = quantity;
    auto beAmount = [&](int value) { info.Subtype2 = -1, info.Value = value, info.Quantity = 1; };
    switch (info.Item) {
        case eItemCategory::CURRENCY:
        case eItemCategory::XP:
            return beAmount(quantity);
        case eItemCategory::BADGE:
            return beAmount(1);
        case eItemCategory::ALLIANCE_LOYALTY_POINTS:
            if (loyaltyIsAnAmount) beAmount(quantity);
            return;
        case eItemCategory::ICONIC_POINT:
            info.Value = quantity, info.Quantity = 1;
            return;
        default:
            // What one unit gives, if that is an amount: XP, health or energy.
            if (ItemInfo unit = ItemFamily::Unit(info); unit.Value != 0)
                info.Subtype2 = unit.Subtype2, info.Value = unit.Value;
            // Items without a class fit all classes, and energy of an unknown kind counts as normal energy.
            if (auto* family = ItemFamily::Of(info.Item); family && family->numbers.second)
                info.Subtype2 = Thing(info).b;
    }
}

}  // namespace

ItemInfo::ItemInfo(eCurrency currency, int amount) : ItemInfo(eItemCategory::CURRENCY, int(currency), -1, amount) {
    boost = 0;
}
ItemInfo::ItemInfo(eCharacterNames robot, eRarity rarity)
    : ItemInfo(eItemCategory::CHARACTERS, int(robot), int(rarity)) {}

bool ItemInfo::IsMoney() const { return Item == eItemCategory::CURRENCY; }
bool ItemInfo::IsRobot() const { return Item == eItemCategory::CHARACTERS; }

ItemInfo::ItemInfo(const RewardItem& item)
    : Item(item.m_ItemCategory),
      Subtype1(item.m_subType1),
      Subtype2(item.m_subType2),
      boost(item.m_boost),
      override_id(item.m_override_id) {
    Describe(*this, item.m_quantity, true);
}

ItemInfo::ItemInfo(const GachaItem& item)
    : ItemInfo(Counted(item.m_ItemCategory, item.m_subType1, item.m_subType2, item.m_quantity)) {
    Recursive = item.isRecursive;
}

ItemInfo ItemInfo::Counted(eItemCategory category, int subtype1, int subtype2, int quantity) {
    ItemInfo info(category, subtype1, subtype2);
    Describe(info, quantity, false);
    return info;
}

bool ItemInfo::Equals(const ItemInfo& other) const {
    if (Item != other.Item || Subtype1 != other.Subtype1 || Subtype2 != other.Subtype2) return false;
    return IsAmount() || Value == other.Value;
}

bool ItemInfo::IsAmount() const {
    using enum eItemCategory;
    return IsMoney() || Item == XP || Item == ALLIANCE_LOYALTY_POINTS || Item == ICONIC_POINT;
}

int ItemInfo::Compare(const ItemInfo& a, const ItemInfo& b) {
    if (a.Item != b.Item) return ItemBase::GetItemOrder(a.Item) - ItemBase::GetItemOrder(b.Item);
    if (a.Item == eItemCategory::GACHA)
        return Gacha::GetOrder(GachaType(a.Subtype1)) - Gacha::GetOrder(GachaType(b.Subtype1));
    if (a.IsRobot()) return b.Subtype2 - a.Subtype2;
    if (a.Subtype1 != b.Subtype1) return b.Subtype1 - a.Subtype1;
    if (a.Subtype2 != b.Subtype2) return b.Subtype2 - a.Subtype2;
    return a.IsMoney() ? b.Value - a.Value : b.Quantity - a.Quantity;
}

std::string ItemInfo::ToString() const {
    return fmt::format("Item: {}, {}, {}, {}, x{}", NameOf(Item), Subtype1, Subtype2, Value, Quantity);
}

std::string ItemInfo::ProductId() const {
    const ItemNumbers* numbers = ItemNumbers::Of(Item);
    std::string names;
    if (numbers && numbers->inProduct > 0) names = ItemNumbers::Name(numbers->first, Subtype1);
    if (numbers && numbers->inProduct > 1) names += "." + ItemNumbers::Name(numbers->second, Subtype2);
    if (Item == eItemCategory::ITEM_BUNDLE) names = ItemNumbers::Name(NamesOf<eBundleCollectionType>, Subtype1);
    std::string name(NameOf(Item));
    if (name.empty()) name = std::to_string(Number(Item));
    return names.empty() ? "Invalid " + name : ToLower("zelt2." + name + "." + names);
}
