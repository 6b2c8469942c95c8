#include "player/items/ItemInfo.h"

#include "core/GachaTypes.h"
#include "core/ItemCategory.h"
#include "engine/base/Text.h"
#include "player/items/ItemNumbers.h"
#include "player/items/RewardItem.h"
#include "player/items/StockItem.h"
#include "player/items/Thing.h"
#include "player/store/BundleTypes.h"

namespace {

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
            if (auto definition = StockItem::Find(info))
                if (ItemInfo unit = definition->Unit(); unit.Value != 0)
                    info.Subtype2 = unit.Subtype2, info.Value = unit.Value;
            // `Thing` corrects the second number: items without a class get 0, which fits all classes, and energy of an
            // unknown kind becomes normal energy.
            if (auto* numbers = ItemNumbers::Of(info.Item); numbers && numbers->isCounted && numbers->second)
                info.Subtype2 = Thing(info).b;
    }
}

}  // namespace

ItemInfo::ItemInfo(eCurrency currency, int amount) : ItemInfo(eItemCategory::CURRENCY, int(currency), -1, amount) {
    boost = 0;
}
ItemInfo::ItemInfo(eCharacterNames robot, eRarity rarity)
    : ItemInfo(eItemCategory::CHARACTERS, int(robot), int(rarity)) {}

ItemInfo::operator Thing() const { return {Item, Subtype1, Subtype2}; }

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

namespace {

// Sorts the case types from `first` to `last`: the first one gets `order`, and each further one `step` more.
struct OrderRow {
    GachaType first, last;
    int order, step;
};
constexpr OrderRow orders[] = {
    {GachaType::HOURLY, GachaType::STORY_SHARDS, 59, -1},
    {GachaType::EVENT_SHARDS, GachaType::EVENT_SHARDS, 55, 0},
    {GachaType::VERSUS_SHARDS, GachaType::VERSUS_SHARDS, 56, 0},
    {GachaType::ALLIANCE_SHARDS, GachaType::ALLIANCE_SHARDS, 54, 0},
    {GachaType::STAR1_SHARDS, GachaType::STAR5_SHARDS, 11, -1},
    {GachaType::PREMIUM_SHARDS, GachaType::PREMIUM_SUPER_SHARDS, 5, -1},
    {GachaType::PPV_MAIN, GachaType::PPV_VEDEZADUZ, 1, 0},
    {GachaType::DUVIZIRUD, GachaType::ZURERARIDUZ, 3, 0},
    {GachaType::CLASS_ZADUZOD, GachaType::CLASS_UNDERGROUND, 2, 0},
    {GachaType::RANK_UP_WEIGHTS, GachaType::RANK_UP_WEIGHTS_SUPER, 25, -1},
    {GachaType::OVERDRIVE, GachaType::OVERDRIVE_STAR4, 49, -1},
    {GachaType::RANKUP_T2_BASIC, GachaType::RANKUP_T2_BASIC, 23, 0},
    {GachaType::RANKUP_T2_ZADUZOD, GachaType::RANKUP_T2_UNDERGROUND, 22, 0},
    {GachaType::RANKUP_T3_BASIC, GachaType::RANKUP_T3_BASIC, 21, 0},
    {GachaType::RANKUP_T3_ZADUZOD, GachaType::RANKUP_T3_UNDERGROUND, 20, 0},
    {GachaType::RANKUP_T4_BASIC, GachaType::RANKUP_T4_BASIC, 19, 0},
    {GachaType::RANKUP_T4_ZADUZOD, GachaType::RANKUP_T4_UNDERGROUND, 18, 0},
    {GachaType::RANKUP_T1_ADVANCED, GachaType::RANKUP_T2_ADVANCED, 17, -1},
    {GachaType::STAR6_SHARDS, GachaType::STAR6_SHARDS, 6, 0},
    {GachaType::OVERDRIVE_STAR5, GachaType::OVERDRIVE_STAR6, 44, -1},
};

}  // namespace

int ItemInfo::GetCaseOrder(GachaType type) {
    for (const OrderRow& row : orders)
        if (row.first <= type && type <= row.last) return row.order + row.step * (Number(type) - Number(row.first));
    return Number(type);
}

int ItemInfo::Compare(const ItemInfo& a, const ItemInfo& b) {
    if (a.Item != b.Item) return ItemBase::GetItemOrder(a.Item) - ItemBase::GetItemOrder(b.Item);
    if (a.Item == eItemCategory::GACHA)
        return GetCaseOrder(GachaType(a.Subtype1)) - GetCaseOrder(GachaType(b.Subtype1));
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
