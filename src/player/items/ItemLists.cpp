#include "player/items/ItemLists.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/CharacterTypes.h"
#include "core/Currency.h"
#include "core/ItemCategory.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "player/items/RewardItem.h"
#include "robots/RobotTexts.h"

std::vector<ItemInfo> ItemLists::Merge(std::vector<ItemInfo> items) {
    std::vector<ItemInfo> merged;
    for (ItemInfo& info : items) {
        auto same = std::ranges::find_if(merged, [&](const ItemInfo& other) { return other.Equals(info); });
        if (same == merged.end()) merged.push_back(std::move(info));
        else if (!info.IsAmount()) same->Quantity += info.Quantity;
        else same->Value += info.Value, same->boost += same->boost < 0 ? 0 : std::max(info.boost, 0);
    }
    return merged;
}

std::vector<ItemInfo> ItemLists::Certain(const std::vector<RewardItem>& rewards) {
    std::vector<ItemInfo> items;
    for (const RewardItem& reward : rewards)
        if (reward.IsCertain() && reward.m_quantity > 0) items.emplace_back(reward);
    items = Merge(std::move(items));
    Sort(items);
    return items;
}

void ItemLists::Sort(std::vector<ItemInfo>& items) {
    StableSort(items, [](const ItemInfo& a, const ItemInfo& b) { return ItemInfo::Compare(a, b) < 0; });
}

std::string ItemLists::GetItemCatName(eItemCategory category, int subtype1, int subtype2) {
    static constexpr NameKey<eItemCategory> keys[] = {
        {eItemCategory::CHAR_LEVELUP_MATERIAL, "k_QUEST_ITEMCAT_LVLUPMAT"},
        {eItemCategory::CHAR_RANKUP_MATERIAL, "k_QUEST_ITEMCAT_RANKUPMAT"},
        {eItemCategory::BOOSTS, "k_QUEST_ITEMCAT_BOOST"},
        {eItemCategory::GACHA_SHARDS, "k_ITEM_SHARD"},
        {eItemCategory::ENERGY_REFILLS, "k_QUEST_ITEMCAT_ENERGY_REFILL"},
        {eItemCategory::OVERDRIVE_MATERIAL, "k_QUEST_ITEMCAT_OVERDRIVE"},
        {eItemCategory::SKILL_MATERIAL_SMASH, "k_QUEST_ITEMCAT_SKILL"},
        {eItemCategory::SKILL_MATERIAL_STYLE, "k_QUEST_ITEMCAT_SKILL"},
        {eItemCategory::SKILL_MATERIAL_STEAL, "k_QUEST_ITEMCAT_SKILL"},
    };
    if (category == eItemCategory::CHARACTERS)
        return subtype2 == -1 ? Localize("k_HEADLINER_GENERIC")
                              : Localize("k_HEADLINER_RARITY", RobotTexts::GetRarityName(eRarity(subtype2)));
    if (category == eItemCategory::CURRENCY) {
        const bool isKnown = Currencies::Has(eCurrency(subtype1));
        return Localize("k_ITEM_CURRENCY_" + ToUpper(NameOf(isKnown ? eCurrency(subtype1) : eCurrency::Cash)));
    }
    if (std::string name = NameIn(keys, category); !name.empty()) return name;
    // Players wouldn't understand some categories' own names, such as "GACHA", so a text may replace the name.
    std::string name(NameOf(category)), key = "k_QUEST_ITEMCAT_" + name;
    return Localization::Has(key) ? Localize(key) : name;
}
