#include "core/Utility.h"
#include "economy/ItemInfo.h"
#include "economy/ItemNumbers.h"
#include "economy/RewardItem.h"

std::string Utility::GetProductId(eItemCategory category, int subtype1, int subtype2) {
    const ItemNumbers* numbers = ItemNumbers::Of(category);
    std::string names;
    if (numbers && numbers->inProduct > 0) names = ItemNumbers::Name(numbers->first, subtype1);
    if (numbers && numbers->inProduct > 1) names += "." + ItemNumbers::Name(numbers->second, subtype2);
    if (category == eItemCategory::ITEM_BUNDLE) names = std::to_string(subtype1);
    std::string name(NameOf(category));
    if (name.empty()) name = std::to_string(Number(category));
    return names.empty() ? "Invalid " + name : ToLower("zelt2." + name + "." + names);
}
std::string Utility::GetProductId(const ItemInfo& info) {
    return GetProductId(info.Item, info.Subtype1, info.Subtype2);
}

std::vector<RewardItem> Utility::GenerateValidRewardList(const std::vector<RewardItem>& rewards, float multiplier) {
    std::vector<RewardItem> certain;
    for (const RewardItem& reward : rewards) {
        if (!reward.IsCertain()) continue;
        certain.push_back(reward);
        if (multiplier != 1) certain.back().m_quantity = int(float(reward.m_quantity) * multiplier);
    }
    return certain;
}
