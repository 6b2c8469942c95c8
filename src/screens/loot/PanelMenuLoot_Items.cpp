#include <algorithm>

#include "characters/PlayerInventory.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "economy/Currency.h"
#include "economy/ItemBase.h"
#include "economy/ItemInventory.h"
#include "economy/OwnedItem.h"
#include "economy/StashInventory.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "save/PlayerData.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/items/PanelPopupItemReward.h"
#include "screens/loot/LootOpening.h"
#include "screens/loot/PanelMenuLoot.h"
#include "screens/loot/PanelMenuLootStashObject.h"
#include "ui/PopupManager.h"

// The player's things, and the stash for those that found no room.

namespace {

PlayerInventory& Inventory() { return *PlayerData::Instance->m_PlayerInventory; }

bool ComesFirst(const ItemInfo& a, const ItemInfo& b) {
    return ItemBase::GetItemOrder(a.Item) > ItemBase::GetItemOrder(b.Item);
}

std::vector<ItemInfo> AllItems(const ItemInventory& items) {
    std::vector<ItemInfo> all;
    for (auto& some : {items.GetLevelUpItems(), items.GetRankUpItems(), items.GetBoostItems(),
                       items.GetHealReviveItems(), items.GetEnergyRefillItems(), items.GetOverDriveMaterialItems(),
                       items.GetStyleSkillMaterialItems(), items.GetAutoWinTicketItems(),
                       items.GetAllianceHealReviveItems(), items.GetVSBoostItems(), items.GetRerollItems()})
        all.insert(all.end(), some.begin(), some.end());
    std::ranges::stable_sort(all, ComesFirst);
    return all;
}

void FillLines(UIGrid& grid) {
    grid.maxPerLine = std::max(int((UIRoot::Screen().x - 200) / grid.cellWidth), 1);
    grid.Reposition();
}

}  // namespace

void PanelMenuLoot::LoadInventory() {
    auto items = AllItems(*Inventory().m_ItemsInventory);
    while (inventoryObjects.size() < items.size()) {
        auto* tile = Layout::Create<PanelMenuItemObject>("03_UI_Assets/Prefabs/Menu/PanelMenuItemObject",
                                                         &gridInventory->Object());
        if (!tile) return;
        inventoryObjects.push_back(tile);
    }
    for (std::size_t i = 0; i < inventoryObjects.size(); ++i) {
        if (i < items.size()) inventoryObjects[i]->EnableItem(items[i]);
        else inventoryObjects[i]->DisableItem();
    }
    SetActive(labelSeason, Inventory().GetSeasonPassOwned());
    float more = GameVariables::Instance().m_SeasonPassVariable.m_InventoryIncreasePercentage;
    labelSeason->SetText(Localize("k_POP_OBJ_SEASON_INV", int(more * 100)));
    objInventoryEmpty->SetActive(items.empty());
    FillLines(*gridInventory);
    scrollInventory->ResetPosition();
}

// ---- The stash ----

void PanelMenuLoot::LoadStash() {
    auto entries = Inventory().GetStashListInfo();
    std::ranges::stable_sort(entries, [](auto& a, auto& b) { return ComesFirst(a.Info, b.Info); });
    while (stashObjects.size() < entries.size()) {
        auto* tile = Layout::Create<PanelMenuLootStashObject>("03_UI_Assets/Prefabs/Menu/PanelMenuLootStashObject",
                                                              &gridStash->Object());
        if (!tile) return;
        tile->InitStash();
        stashObjects.push_back(tile);
    }
    for (std::size_t i = 0; i < stashObjects.size(); ++i) {
        if (i < entries.size()) stashObjects[i]->EnableStash(int(i), entries[i]);
        else stashObjects[i]->DisableStash();
    }
    objStashEmpty->SetActive(entries.empty());
    FillLines(*gridStash);
    scrollStash->ResetPosition();
    stashSelected.clear();
    stashItemSellTotal = 0;
    ShowStashButtons();
}

void PanelMenuLoot::OnStashSelect(int index, int indexStash) {
    if (InTransition() || index < 0 || indexStash < 0 || std::size_t(index) >= stashObjects.size()) return;
    PanelMenuLootStashObject& tile = *stashObjects[std::size_t(index)];
    int value = Inventory().CheckSellStashItem(tile.StashItem());
    bool selected = std::erase(stashSelected, indexStash) > 0;
    if (!selected) stashSelected.push_back(indexStash);
    stashItemSellTotal += selected ? -value : value;
    tile.SelectStash(!selected, false);
    ShowStashButtons();
}

void PanelMenuLoot::ShowStashButtons() {
    auto invalid = stashSelected.empty() ? std::vector<ItemInfo>() : Inventory().CheckClaimStashItems(stashSelected);
    for (auto& tile : stashObjects) {
        if (!tile->StashItem()) continue;
        ItemInfo info = tile->StashItem()->Info();
        tile->ValidStash(std::ranges::none_of(invalid, [&](auto& other) { return other.Equals(info); }), false);
    }
    buttonStashClaim->SetActive(!stashSelected.empty() && invalid.empty());
    buttonStashClaimInvalid->SetActive(!invalid.empty());
    buttonStashSell->SetActive(stashItemSellTotal > 0);
    labelStashSell->SetText(Localize("k_LOOT_SELL", stashItemSellTotal));
}

void PanelMenuLoot::OnButton_StashSell() {
    if (Busy() || stashSelected.empty()) return;
    Currency paid = Inventory().SellStashItems(std::exchange(stashSelected, {}));
    PopupCallback close([](const std::string&, PopupButtonClick, PopUpBase* popup) {
        if (popup) popup->ClosePopup(false);
    });
    auto* popup = PopupManager::Instance
                      ? PopupManager::Instance->ActivatePopUp<PanelPopupItemReward>("PanelPopupItemReward", "", close)
                      : nullptr;
    ItemInfo money(eItemCategory::CURRENCY, Number(paid.Type), 0, int(paid.Amount));
    if (popup) popup->ShowPopup(Localize("k_INVENTORY_STASH_SELL"), "", {money});
}

void PanelMenuLoot::OnButton_StashClaim() {
    if (!Busy() && !stashSelected.empty()) Inventory().ClaimStashItems(std::exchange(stashSelected, {}));
}

void PanelMenuLoot::OnButton_StashClaimInvalid() {
    PopupManager::Ask("PanelPopupOk", "",
                      {.title = Localize("k_INVENTORY_FULL_LABEL"),
                       .body = Localize("k_INVENTORY_FULL_DESC"),
                       .center = Localize("k_BUTTON_OK")},
                      {this, [](const std::string&, PopupButtonClick, PopUpBase* popup) {
                           if (popup) popup->ClosePopup(true);
                       }});
}
