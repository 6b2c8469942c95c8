#include "engine/base/Sort.h"
#include "screens/loot/PanelMenuLoot.h"

#include <algorithm>
#include <cmath>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/Currency.h"
#include "core/ItemCategory.h"
#include "core/NextSecond.h"
#include "engine/widgets/Layout.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/ItemFamily.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedItem.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/items/PanelPopupItemReward.h"
#include "screens/loot/ItemUse.h"
#include "screens/loot/LootOpening.h"
#include "screens/loot/Shelf.h"
#include "ui/AmountSteps.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuPlayerEvents.h"

class PanelMenuLootStashObject : public engine::UIView {
public:
    void InitStash();
    void EnableStash(int index, int pile, const StashPile& shown);
    void DisableStash();
    // The frame is red if none of the chosen items fits into the inventory.
    void ShowChoice(const StashPile& pile, bool instant);
    int IndexStash() const { return _indexStash; }  // index of the pile that this tile shows; -1: none

    HANDLER(OnButton_Select) { PanelMenuLootEvents::OnLootStashSelectEvent(_index, _indexStash); }

private:
    WIDGET(SceneObject, objPile);
    WIDGET(SceneObject, objItem);
    WIDGET(UISprite, spriteSelected);
    WIDGET(UILabel, labelTime);

    Routine DelayedUpdateStash();
    Ref<PanelMenuItemObject> itemObject;
    int _index = -1, _indexStash = -1;
    Ptr<OwnedItem> _stashItem;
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
    StopRoutine("DelayedUpdateStash");
    objPile->SetActive(false);
}

void PanelMenuLootStashObject::EnableStash(int index, int pile, const StashPile& shown) {
    _index = index, _indexStash = pile, _stashItem = shown.Items.front().Item;
    if (!itemObject) return DisableStash();
    objPile->SetActive(true);
    ShowChoice(shown, true);
    RestartRoutine("DelayedUpdateStash", DelayedUpdateStash());
}

void PanelMenuLootStashObject::ShowChoice(const StashPile& pile, bool instant) {
    ItemInfo info = pile.Info;
    if (pile.Selected > 0) info.Quantity = pile.Selected;
    itemObject->EnableItem(info);
    float part = pile.Selected > 0 && pile.Room < 1 ? 0 : 1;
    TweenColor::Begin(&spriteSelected->Object(), instant ? 0 : 0.125f, {1, part, part, pile.Selected > 0 ? 1.0f : 0});
}

Routine PanelMenuLootStashObject::DelayedUpdateStash() {
    while (_stashItem->m_Timer.UpdateTime() > 0) {
        labelTime->SetText(_stashItem->m_Timer.TimeStr());
        co_await NextSecond();
    }
    labelTime->SetText(Localize("k_EXPIRED"));
}

// All items, before the player's sorting and filters.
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
    listInventory->InitList({make, show, [this] { LoadInventory(); }, [this] { TogglePlate(); }});
}

void PanelMenuLoot::LoadInventory() {
    inventoryItems = AllItems(*Inventory().m_ItemsInventory);
    bool any = !inventoryItems.empty();
    objInventoryEmpty->SetActive(!any);
    std::erase_if(inventoryItems, [this](auto& item) { return !listInventory->Passes(item); });
    StableSort(inventoryItems, [this](auto& a, auto& b) { return listInventory->ComesBefore(a, b); });
    listInventory->ShowList(int(inventoryItems.size()), any);
    SetActive(labelSeason, Inventory().GetSeasonPassOwned());
    float more = GameVariables::Instance().m_SeasonPassVariable.m_InventoryIncreasePercentage;
    labelSeason->SetText(Localize("k_POP_OBJ_SEASON_INV", int(more * 100)));
}

void PanelMenuLoot::InitStash() {
    auto make = [this](SceneObject* parent) -> SceneObject* {
        auto& tile = Layout::Make<PanelMenuLootStashObject>(*parent);
        tile.InitStash();
        stashObjects.push_back(&tile);
        return &tile.Object();
    };
    listStash->InitList({make, [this](int tile, int entry) { ShowStash(tile, entry); }, [this] { LoadStash(); },
                         [this] { TogglePlate(); }});
    sliderStash->OnChange.Add(this, [this](float part) {
        if (StashPile* pile = StashChosen())
            ChangeStashAmount(1 + int(std::lround(part * float(pile->Items.size() - 1))) - pile->Selected);
    });
}

static std::vector<StashPile> Piled(const std::vector<StashItemInfo>& stash) {
    std::vector<StashPile> piles;
    for (const StashItemInfo& entry : stash) {
        auto pile = std::ranges::find_if(piles, [&](auto& other) { return other.Info.Equals(entry.Info); });
        if (pile == piles.end()) pile = piles.insert(pile, {.Info = entry.Info});
        pile->Items.push_back(entry);
        pile->Info.Quantity = int(pile->Items.size());
    }
    for (StashPile& pile : piles)
        StableSort(pile.Items, {}, [](auto& entry) { return entry.Item->m_Timer.TimeInSeconds(); });
    std::ranges::sort(piles, [](auto& a, auto& b) { return a.Info.Compare(b.Info) < 0; });
    return piles;
}

void PanelMenuLoot::LoadStash() {
    stashPiles = Piled(Inventory().GetStashListInfo());
    bool any = !stashPiles.empty();
    objStashEmpty->SetActive(!any);
    if (!any) listStash->CloseFilter();
    listStash->Object().SetActive(any);
    stashChosen = -1;
    std::erase_if(stashPiles, [this](auto& pile) { return !listStash->Passes(pile.Info); });
    StableSort(stashPiles, [this](auto& a, auto& b) { return listStash->ComesBefore(a.Info, b.Info); });
    listStash->ShowList(int(stashPiles.size()), any);
    ShowStashButtons();
}

void PanelMenuLoot::ShowStash(int tile, int entry) {
    auto& place = *stashObjects[std::size_t(tile)];
    if (entry < 0) return place.DisableStash();
    place.EnableStash(tile, entry, stashPiles[std::size_t(entry)]);
}

void PanelMenuLoot::OnStashSelect(int index, int indexStash) {
    if (InTransition() || index < 0 || indexStash < 0 || std::size_t(indexStash) >= stashPiles.size()) return;
    StashPile& pile = stashPiles[std::size_t(indexStash)];
    pile.Selected = pile.Selected > 0 ? 0 : int(pile.Items.size());
    stashChosen = indexStash;
    ShowStashButtons();
}

void PanelMenuLoot::ChangeStashAmount(int by) {
    StashPile* pile = StashChosen();
    if (!pile) return;
    pile->Selected = std::clamp(pile->Selected + by, 1, int(pile->Items.size()));
    ShowStashButtons();
}

std::vector<int> PanelMenuLoot::StashSelected(bool thatFit) const {
    std::vector<int> positions;
    for (const StashPile& pile : stashPiles)
        for (int i = 0; i < (thatFit ? pile.Room : pile.Selected); ++i)
            positions.push_back(pile.Items[std::size_t(i)].Index);
    return positions;
}

void PanelMenuLoot::ShowStashAmount() {
    const StashPile* pile = StashChosen();
    int most = pile ? int(pile->Items.size()) : 0;
    objStashAmount->SetActive(most > 1 && pile->Selected > 0);
    if (most < 2) return;
    sliderStash->SetValue(float(pile->Selected - 1) / float(most - 1), false);
    ShowSteps(*buttonStashLess, *buttonStashMore, pile->Selected, 1, most);
}

// Counts for each pile how many of its chosen items fit into the inventory, and updates the tiles and buttons.
void PanelMenuLoot::ShowStashButtons() {
    std::vector<int> selected = StashSelected(false);
    std::vector<ItemInfo> tooMany = Inventory().CheckClaimStashItems(selected);
    bool allFit = true;
    for (StashPile& pile : stashPiles) {
        auto without = std::ranges::count_if(tooMany, [&](auto& other) { return other.Equals(pile.Info); });
        pile.Room = pile.Selected - int(without);
        allFit = allFit && (pile.Room > 0 || pile.Selected == 0);
    }
    for (auto& tile : stashObjects)
        if (int pile = tile->IndexStash(); pile >= 0) tile->ShowChoice(stashPiles[std::size_t(pile)], false);
    ShowStashAmount();
    objStashHint->SetActive(selected.empty() && !stashPiles.empty());
    buttonStashClaim->SetActive(!selected.empty() && allFit);
    labelStashClaim->SetText(Localize("k_LOOT_TAKE", StashSelected(true).size()));
    buttonStashClaimInvalid->SetActive(!allFit);
    int price = Inventory().CheckSellStashItems(selected);
    buttonStashSell->SetActive(price > 0);
    labelStashSell->SetText(Localize("k_LOOT_SELL", price));
}

// A press on a pile chooses all of its items, so the game asks before it sells more than one.
void PanelMenuLoot::OnButton_StashSell() {
    std::vector<int> selected = StashSelected(false);
    if (Busy() || selected.empty()) return;
    if (selected.size() == 1) return SellStashSelected();
    PopupManager::Ask("PanelPopupYesNo", "StashSell",
                      {.title = Localize("k_STASH_SELL_ASK", selected.size()),
                       .body = Localize("k_STASH_SELL_ASK_INFO", Inventory().CheckSellStashItems(selected)),
                       .isDangerous = true},
                      OnYes({this, [this] { SellStashSelected(); }}));
}

void PanelMenuLoot::SellStashSelected() {
    std::vector<int> selected = StashSelected(false);
    if (selected.empty()) return;  // items may have expired while the question was open
    // The currency bar waits, and counts up when the money arrives there.
    PanelMenuPlayerEvents::OnToggleTallyEvent(false);
    Currency paid = Inventory().SellStashItems(selected);
    PopupCallback close([](const std::string&, PopupButtonClick, PopUpBase* popup) {
        if (popup) popup->ClosePopup(false);
    });
    ItemInfo money(paid.Type, int(paid.Amount));
    money.boost = 0;  // the amount already includes boosts
    PopupManager::Open<PanelPopupItemReward>(close).ShowPopup(Localize("k_INVENTORY_STASH_SELL"), "", {money});
}

void PanelMenuLoot::OnButton_StashClaim() {
    if (std::vector<int> selected = StashSelected(true); !Busy() && !selected.empty())
        Inventory().ClaimStashItems(selected);
}

void PanelMenuLoot::OnButton_StashClaimInvalid() {
    // The player can own an outfit only once, so the advice to use some items first wouldn't help.
    const auto stash = Inventory().GetStashListInfo();
    const bool isOutfit = std::ranges::all_of(StashSelected(false), [&](int position) {
        return stash.at(std::size_t(position)).Info.Item == eItemCategory::CHAR_OUTFIT;
    });
    const char* why = isOutfit ? "k_INVENTORY_OUTFIT_DESC" : "k_INVENTORY_FULL_DESC";
    PopupManager::Ask("PanelPopupOk", "", {.title = Localize("k_INVENTORY_FULL_LABEL"), .body = Localize(why)},
                      {this, [](const std::string&, PopupButtonClick, PopUpBase* popup) {
                           if (popup) popup->ClosePopup(true);
                       }});
}
