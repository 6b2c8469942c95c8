#include "player/items/Reward.h"

#include <algorithm>
#include <cmath>

#include "config/GameVariables.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "engine/base/Random.h"
#include "engine/base/Sort.h"
#include "player/AccountLevel.h"
#include "player/items/Gacha.h"
#include "player/items/Warehouse.h"

namespace {

// Certain items come first. Items with equal chances keep their order.
void SortByChance(std::vector<RewardItem>& items) { StableSort(items, std::greater(), &RewardItem::m_probability); }

}  // namespace

void Reward::TakeSaved(std::vector<RewardItem> items) {
    if (items.empty()) return;
    level = m_ItemList.empty() ? -1 : 0;
    m_ItemList = std::move(items);
}

void Reward::AddRewardToReward(const Reward& other) {
    for (const RewardItem& item : std::vector(other.m_ItemList)) {  // a copy: `other` may be this one
        auto same = std::ranges::find_if(m_ItemList, [&](const RewardItem& held) { return held.Matches(item); });
        if (same != m_ItemList.end()) same->m_quantity += item.m_quantity;
        else m_ItemList.push_back(item);
    }
}

void Reward::RemoveReward(const Reward& other) {
    for (const RewardItem& item : std::vector(other.m_ItemList)) {
        if (!item.IsCertain()) continue;
        auto same = std::ranges::find_if(m_ItemList, [&](const RewardItem& held) { return held.Matches(item); });
        if (same == m_ItemList.end()) continue;
        same->m_quantity -= item.m_quantity;
        if (same->m_quantity < 1) m_ItemList.erase(same);
    }
}

std::vector<RewardItem> Reward::CertainItems() const {
    std::vector<RewardItem> certain;
    std::ranges::copy_if(m_ItemList, std::back_inserter(certain), &RewardItem::IsCertain);
    return certain;
}

void Reward::ApplyVarianceToCurrencyRewards() {
    const WALLET_DATA& rules = GameVariables::Instance().PlayerWallet;
    for (RewardItem& item : m_ItemList) {
        if (!item.IsMoney(eCurrency::Cash)) continue;
        float percent = Random::Game.Range(rules.CashRewardVariancePercentMin, rules.CashRewardVariancePercentMax);
        item.m_quantity += int(std::ceil(percent * float(item.m_quantity) / 100));
    }
}

void Reward::ApplyProbabilityToReward() {
    float draw = Random::Game.Value(), sum = 0;
    for (RewardItem& item : m_ItemList) {
        if (item.IsCertain()) continue;
        bool gold = item.IsMoney(eCurrency::Gold);
        if (gold || item.m_ItemCategory == eItemCategory::XP) {
            item.m_probability = 1;
            continue;
        }
        sum += item.m_probability;
        if (draw > sum) continue;
        item.m_probability = 1;
        break;
    }
    SortByChance(m_ItemList);
}

void Reward::ApplyChoiceNodeMultiplier() {
    float multiplier = GameVariables::Instance().StoryModeConfig.ChoiceNodeRewardMultiplier;
    for (RewardItem& item : m_ItemList)
        if (item.IsMoneyOrXp()) item.m_quantity = int(std::nearbyint(multiplier * float(item.m_quantity)));
}

RewardItem RewardItemOption::GetRewardItem() const {
    if (m_rewardOptionType == eRewardItemOptionType::REWARD_ITEM) return m_rewardItem;
    // Gives nothing for a type that only a newer version of the game knows.
    if (m_rewardOptionType != eRewardItemOptionType::REWARD_POOL) return {};
    return GetGachaItemRewardItem(m_rewardPoolType, minCount, maxCount);
}

RewardItem RewardItemOption::GetGachaItemRewardItem(eGachaItemPoolType pool, int min, int max) {
    Ptr<GachaItem> item = GetGachaItemForReward(pool);
    if (!item) return {};
    return {item->m_ItemCategory, item->m_subType1, item->m_subType2, Random::Game.Range(min, max + 1)};
}

Ptr<GachaItem> RewardItemOption::GetGachaItemForReward(eGachaItemPoolType type) {
    const GachaPool* pool = Warehouse::Instance().MyGachaWarehouse->GetGachaPoolReference(type);
    if (!pool || pool->m_GachaItem.empty()) return {};
    GachaItems fitting = GachaItem::ForLevel(pool->m_GachaItem, AccountLevel::OfPlayer());
    Ptr<GachaItem> item = GachaItem::Pick(fitting, &GachaItem::m_Weight);
    return item ? item : pool->m_GachaItem.front();
}

std::vector<RewardItem> RewardList::GetRewardItemList(std::optional<float> luck) const {
    std::vector<RewardItem> items;
    auto add = [&](const RewardItemOption& option) {
        RewardItem item = option.GetRewardItem();
        if (item.m_ItemCategory != eItemCategory::NONE) items.push_back(std::move(item));
    };
    float total = 0;
    for (const RewardItemOption& option : m_rewardItemOptionList)
        if (option.m_probability == 1) add(option);
        else total += option.m_probability;

    float draw = luck ? *luck * total : Random::Game.Range(0.0f, total), sum = 0;
    for (const RewardItemOption& option : m_rewardItemOptionList) {
        if (option.m_probability == 1) continue;
        sum += option.m_probability;
        if (draw >= sum) continue;
        add(option);
        break;
    }
    return items;
}
