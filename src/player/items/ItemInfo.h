#pragma once
#include <string>

class GachaItem;
class RewardItem;
class StoreDataItem;
enum class eCharacterNames : int;
enum class eCurrency : int;
enum class eItemCategory : int;
enum class eRarity : int;

// Names an item: its category and two numbers whose meaning the category decides. Everything that is granted, listed
// or sold passes through the game as one of these.
class ItemInfo {
public:
    ItemInfo() = default;
    ItemInfo(eItemCategory category, int subtype1, int subtype2 = -1, int value = 0, int tier = 0)
        : Item(category), Subtype1(subtype1), Subtype2(subtype2), Value(value), Tier(tier) {}
    ItemInfo(eCurrency currency, int amount = 0);  // that he has
    ItemInfo(eCharacterNames robot, eRarity rarity);
    explicit ItemInfo(const RewardItem& item);
    explicit ItemInfo(const GachaItem& item);
    // What one pack brings; of a container the bundle of that place.
    explicit ItemInfo(const StoreDataItem& item, int choice = 0);

    eItemCategory Item{};
    int Subtype1 = 0;
    int Subtype2 = -1;  // -1: none, or any
    int Value = 0;      // the amount of a currency, the health of a kit
    int Quantity = 1;
    int QuantityMax = 0;  // 0 when unknown, -1 for no maximum
    int Tier = 0;         // -1 for items without tiers
    bool Recursive = false;
    int boost = -1;  // what boosts add to money or XP; -1: as those do that run
    std::string override_id;

    bool IsMoney() const;
    bool IsAmount() const;  // its value says how much, and of two the sum
    bool IsRobot() const;
    // The same thing, whatever the quantity. Two amounts of money, XP, loyalty or points of honour are the
    // same thing too, so that lists add them up.
    bool Equals(const ItemInfo& other) const;
    static int Compare(const ItemInfo& a, const ItemInfo& b);  // the order of item lists: below 0 when `a` comes first
    int Compare(const ItemInfo& other) const { return Compare(*this, other); }
    std::string ToString() const;
    // What the store calls it: "zelt2.boosts.xp_boost_1". "Invalid ..." for what it never sells.
    std::string ProductId() const;
};
