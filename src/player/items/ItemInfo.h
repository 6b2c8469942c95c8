#pragma once
#include <string>

class RewardItem;
enum class GachaType : int;
enum class eCharacterNames : int;
enum class eCurrency : int;
enum class eItemCategory : int;
enum class eRarity : int;
struct Thing;

// Identifies an item: its category, and two numbers whose meaning depends on the category.
class ItemInfo {
public:
    ItemInfo() = default;
    ItemInfo(eItemCategory category, int subtype1, int subtype2 = -1, int value = 0, int tier = 0)
        : Item(category), Subtype1(subtype1), Subtype2(subtype2), Value(value), Tier(tier) {}
    ItemInfo(eCurrency currency, int amount = 0);
    ItemInfo(eCharacterNames robot, eRarity rarity);
    explicit ItemInfo(const RewardItem& item);
    // This many units of an item. For an amount, such as money, it is a single item with that value.
    static ItemInfo Counted(eItemCategory category, int subtype1, int subtype2, int quantity);

    eItemCategory Item{};
    int Subtype1 = 0;
    int Subtype2 = -1;  // -1: none, or any
    int Value = 0;      // the amount of a currency, the health of a kit
    int Quantity = 1;
    int QuantityMax = 0;  // 0 when unknown, -1 for no maximum
    int Tier = 0;         // 0 or -1 for items without tiers
    bool Recursive = false;
    int boost = -1;  // what boosts add to money or XP; -1: as much as the running boosts add
    std::string override_id;

    bool IsMoney() const;
    // True for items such as money and XP: `Value` is the amount, and amounts of the same item add up.
    bool IsAmount() const;
    bool IsRobot() const;
    // Whether `other` is the same item. The quantity doesn't matter, nor does the amount of money, XP or points.
    bool Equals(const ItemInfo& other) const;
    // The list of loot cases begins with the highest number, item lists with the lowest.
    static int GetCaseOrder(GachaType type);
    static int Compare(const ItemInfo& a, const ItemInfo& b);  // the order of item lists: below 0 when `a` comes first
    int Compare(const ItemInfo& other) const { return Compare(*this, other); }
    operator Thing() const;
    std::string ToString() const;
    // The item's name in the store, such as "zelt2.boosts.xp_boost_1". "Invalid ..." for an item that is never sold.
    std::string ProductId() const;
};
