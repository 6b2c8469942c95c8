#pragma once
#include <string>
#include <string_view>

#include "core/Saved.h"
#include "engine/base/Fields.h"
#include "robots/ItemBase.h"

enum class eCharacterNames : int;
enum class eCurrency : int;
enum class eRarity : int;

// An item that can be given, and its chance. A negative sub-type stands for none or any.
class RewardItem : public ItemBase {
public:
    RewardItem() = default;
    RewardItem(eItemCategory type, int type1, int type2, int qty, float probability = 1)
        : ItemBase(type), m_subType1(type1), m_subType2(type2), m_quantity(qty), m_probability(probability) {}
    RewardItem(eCurrency currency, int amount);
    RewardItem(eCharacterNames robot, eRarity rarity, int count = 1);
    explicit RewardItem(std::string_view data) { Load(data); }
    // `name` is the service's, such as "CURRENCY`1`-1".
    static RewardItem FromItemName(std::string_view name, int quantity);

    int m_subType1 = 0, m_subType2 = 0;
    int m_quantity = 0;
    float m_probability = 1;  // exactly 1: certain
    int XpLevelRequired = 0;  // lowest account level for draws from a pool
    float m_Weight = 0;
    std::string m_group = "-1";
    std::string m_override_id;
    int m_boost = -1;  // what boosts have added; -1: the item wasn't given yet
    FIELDS_SOME(m_ItemCategory, m_subType1, m_subType2, m_quantity, m_probability, XpLevelRequired, m_Weight, m_group,
                m_override_id, m_boost)

    using ItemBase::IsMoney;
    bool IsMoney(eCurrency currency) const { return IsMoney() && m_subType1 == int(currency); }
    bool IsCertain() const { return m_probability == 1; }
    bool IsMoneyOrXp() const;
    bool Equals(const RewardItem& other) const;
    bool Matches(const RewardItem& other) const;  // like Equals, but a negative sub-type of this item matches any

    std::string Pack() const;  // category, sub-types, quantity and probability, each followed by "7;"
    void Load(std::string_view data);
    void Saved(TextRecord::Fields& text);
};
