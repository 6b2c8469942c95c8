#include "screens/loot/PanelMenuLoot.h"

#include <algorithm>

#include "characters/PlayerInventory.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "economy/Currency.h"
#include "economy/ItemFamily.h"
#include "economy/ItemInventory.h"
#include "economy/OwnedItem.h"
#include "engine/widgets/Layout.h"
#include "save/PlayerData.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/items/PanelPopupItemReward.h"
#include "screens/loot/ItemUse.h"
#include "screens/loot/LootOpening.h"
#include "screens/loot/Shelf.h"
#include "ui/PopupManager.h"

// A thing in the stash: until when it is there, and whether it is chosen to be sold or taken back.
class PanelMenuLootStashObject : public engine::UIView {
public:
    void InitStash();  // once, after it was made
    void EnableStash(int index, const StashItemInfo& entry);
    void DisableStash();
    void SelectStash(bool select, bool instant);
    void ValidStash(bool valid, bool instant);  // false: there is no room for it
    const Ptr<OwnedItem>& StashItem() const { return _stashItem; }

    HANDLER(OnButton_Select) { PanelMenuLootEvents::OnLootStashSelectEvent(_index, _indexStash); }

private:
    WIDGET(SceneObject, objItem);
    WIDGET(UISprite, spriteSelected);
    WIDGET(UILabel, labelTime);

    Routine DelayedUpdateStash();
    Ref<PanelMenuItemObject> itemObject;
    int _index = -1, _indexStash = -1;
    Ptr<OwnedItem> _stashItem;
    bool _selected = false;
};

LAYOUT_CLASS(PanelMenuLootStashObject);

void PanelMenuLootStashObject::InitStash() {
    itemObject = &Layout::Make<PanelMenuItemObject>(*objItem);
    if (itemObject) itemObject->ToggleInput(false);
    DisableStash();
}

void PanelMenuLootStashObject::DisableStash() {
    _index = _indexStash = -1;
    _stashItem = nullptr;
    Object().SetActive(false);
}

void PanelMenuLootStashObject::EnableStash(int index, const StashItemInfo& entry) {
    _index = index, _indexStash = entry.Index, _stashItem = entry.Item;
    if (!_stashItem || !itemObject) return DisableStash();
    itemObject->EnableItem(entry.Info);
    Object().SetActive(true);
    ValidStash(true, true);
    SelectStash(false, true);
    RestartRoutine("DelayedUpdateStash", DelayedUpdateStash());
}

void PanelMenuLootStashObject::SelectStash(bool select, bool instant) {
    _selected = select;
    TweenAlpha::Begin(&spriteSelected->Object(), instant ? 0 : 0.125f, select ? 1 : 0);
}

void PanelMenuLootStashObject::ValidStash(bool valid, bool instant) {
    float part = valid ? 1 : 0;
    TweenColor::Begin(&spriteSelected->Object(), instant ? 0 : 0.125f, Color{1, part, part, _selected ? 1.0f : 0.0f});
}

Routine PanelMenuLootStashObject::DelayedUpdateStash() {
    while (_stashItem->m_Timer.UpdateTime() > 0) {
        labelTime->SetText(_stashItem->m_Timer.TimeStr());
        co_await RealSeconds(1);
    }
    labelTime->SetText(Localize("k_EXPIRED"));
}

// The player's things, and the stash for those that found no room.

// In the order of the shelves, before the player's choice.
static std::vector<ItemInfo> AllItems(const ItemInventory& items) {
    std::vector<ItemInfo> all;
    auto add = [&](const std::vector<ItemInfo>& some) { all.insert(all.end(), some.begin(), some.end()); };
    for (const ItemFamily& family : ItemFamily::All()) add(items.Of(family.category));
    add(items.GetRerollItems());
    return all;
}

void PanelMenuLoot::InitInventory() {
    auto make = [this](SceneObject* parent) -> SceneObject* {
        auto& tile = *Layout::Create<PanelMenuItemObject>("03_UI_Assets/Prefabs/Menu/PanelMenuLootItemObject", parent);
        tile.onSelect = [this](const ItemInfo& item) {
            if (Busy() || !ItemUse::CanUse(item)) return false;
            ItemUse::Ask(item);
            return true;
        };
        inventoryObjects.push_back(&tile);
        return &tile.Object();
    };
    auto show = [this](int tile, int entry) {
        auto& place = *inventoryObjects[std::size_t(tile)];
        if (entry < 0) place.DisableItem();
        else place.EnableItem(inventoryItems[std::size_t(entry)]);
    };
    listInventory->InitList({make, show, [this] { LoadInventory(); }});
}

void PanelMenuLoot::LoadInventory() {
    inventoryItems = AllItems(*Inventory().m_ItemsInventory);
    bool any = !inventoryItems.empty();
    objInventoryEmpty->SetActive(!any);
    std::erase_if(inventoryItems, [this](auto& item) { return !listInventory->Passes(item); });
    std::ranges::stable_sort(inventoryItems, [this](auto& a, auto& b) { return listInventory->ComesBefore(a, b); });
    listInventory->ShowList(int(inventoryItems.size()), any);
    SetActive(labelSeason, Inventory().GetSeasonPassOwned());
    float more = GameVariables::Instance().m_SeasonPassVariable.m_InventoryIncreasePercentage;
    labelSeason->SetText(Localize("k_POP_OBJ_SEASON_INV", int(more * 100)));
}

// ---- The stash ----

void PanelMenuLoot::InitStash() {
    auto make = [this](SceneObject* parent) -> SceneObject* {
        auto& tile = Layout::Make<PanelMenuLootStashObject>(*parent);
        tile.InitStash();
        stashObjects.push_back(&tile);
        return &tile.Object();
    };
    listStash->InitList({make, [this](int tile, int entry) { ShowStash(tile, entry); }, [this] { LoadStash(); }});
}

void PanelMenuLoot::LoadStash() {
    stashItems = Inventory().GetStashListInfo();
    bool any = !stashItems.empty();
    objStashEmpty->SetActive(!any);
    std::erase_if(stashItems, [this](auto& entry) { return !listStash->Passes(entry.Info); });
    std::ranges::stable_sort(stashItems, [this](auto& a, auto& b) { return listStash->ComesBefore(a.Info, b.Info); });
    stashSelected.clear();
    stashSelectedInvalid.clear();
    listStash->ShowList(int(stashItems.size()), any);
    ShowStashButtons();
}

void PanelMenuLoot::ShowStash(int tile, int entry) {
    auto& place = *stashObjects[std::size_t(tile)];
    if (entry < 0) return place.DisableStash();
    const StashItemInfo& shown = stashItems[std::size_t(entry)];
    place.EnableStash(tile, shown);
    place.SelectStash(std::ranges::count(stashSelected, shown.Index) > 0, true);
    place.ValidStash(std::ranges::none_of(stashSelectedInvalid, [&](auto& other) { return other.Equals(shown.Info); }),
                     true);
}

void PanelMenuLoot::OnStashSelect(int index, int indexStash) {
    if (InTransition() || index < 0 || indexStash < 0 || std::size_t(index) >= stashObjects.size()) return;
    PanelMenuLootStashObject& tile = *stashObjects[std::size_t(index)];
    bool selected = std::erase(stashSelected, indexStash) > 0;
    if (!selected) stashSelected.push_back(indexStash);
    tile.SelectStash(!selected, false);
    ShowStashButtons();
}

void PanelMenuLoot::ShowStashButtons() {
    stashSelectedInvalid =
        stashSelected.empty() ? std::vector<ItemInfo>() : Inventory().CheckClaimStashItems(stashSelected);
    auto fits = [this](const ItemInfo& info) {
        return std::ranges::none_of(stashSelectedInvalid, [&](auto& other) { return other.Equals(info); });
    };
    for (auto& tile : stashObjects)
        if (tile->StashItem()) tile->ValidStash(fits(tile->StashItem()->Info()), false);
    buttonStashClaim->SetActive(!stashSelected.empty() && stashSelectedInvalid.empty());
    buttonStashClaimInvalid->SetActive(!stashSelectedInvalid.empty());
    int price = Inventory().CheckSellStashItems(stashSelected);
    buttonStashSell->SetActive(price > 0);
    labelStashSell->SetText(Localize("k_LOOT_SELL", price));
}

void PanelMenuLoot::OnButton_StashSell() {
    if (Busy() || stashSelected.empty()) return;
    Currency paid = Inventory().SellStashItems(std::exchange(stashSelected, {}));
    PopupCallback close([](const std::string&, PopupButtonClick, PopUpBase* popup) {
        if (popup) popup->ClosePopup(false);
    });
    ItemInfo money(paid.Type, int(paid.Amount));
    PopupManager::Open<PanelPopupItemReward>(close).ShowPopup(Localize("k_INVENTORY_STASH_SELL"), "", {money});
}

void PanelMenuLoot::OnButton_StashClaim() {
    if (!Busy() && !stashSelected.empty()) Inventory().ClaimStashItems(std::exchange(stashSelected, {}));
}

void PanelMenuLoot::OnButton_StashClaimInvalid() {
    PopupManager::Ask("PanelPopupOk", "",
                      {.title = Localize("k_INVENTORY_FULL_LABEL"), .body = Localize("k_INVENTORY_FULL_DESC")},
                      {this, [](const std::string&, PopupButtonClick, PopUpBase* popup) {
                           if (popup) popup->ClosePopup(true);
                       }});
}
