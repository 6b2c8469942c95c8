#include "config/Localization.h"
#include "core/GameTypes.h"
#include "player/PlayerInventory.h"
#include "player/items/EconomyEvents.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInventory.h"
#include "player/items/RewardAnalyser.h"
#include "ui/events/PanelMenuNavigationEvents.h"

static ItemInventory& LootOfPlayer() { return *PlayerInventory::Instance->m_ItemsInventory; }

static void HandOver(const GachaItems& items, GachaType type) {
    EconomyEvents::OnCaseEmptied(type);
    for (const Ptr<GachaItem>& item : items) {
        RewardAnalyser::ProcessItem(*item);
        LootOfPlayer().HasGiven(item, type);
    }
}

void RewardAnalyser::DelayedClaimGacha(const GachaItems& items, GachaType type, bool all, bool again, int count) {
    HandOver(items, type);
    for (auto& item : items) EconomyEvents::OnLootOpened(*item, {type, all, again, count});
}

void RewardAnalyser::DelayClaimTimedGacha(const GachaItems& items, GachaType type, bool all) {
    HandOver(items, type);
    for (auto& item : items) EconomyEvents::OnLootOpened(*item, {type, all});
    PanelMenuNavigationEvents::OnRefreshNavigationEvent(PanelMenuNavigationEvents::NavigationState::LOOT);
}

void RewardAnalyser::HandOverLeftLoot() {
    const GachaItems left = LootOfPlayer().TakeLeft();
    if (left.empty()) return;
    HandOver(left, GachaType::MAX);
    LootOfPlayer().TellOfFinds();
    std::vector<RewardItem> told;
    for (auto& item : left)
        told.emplace_back(item->m_ItemCategory, item->m_subType1, item->m_subType2, item->m_quantity);
    CacheRewards(eGameMode::MAX, Localize("k_LOOT_LEFT"), Localize("k_LOOT_LEFT_INFO"), told);
}
