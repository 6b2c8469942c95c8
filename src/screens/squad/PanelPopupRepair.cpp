#include "screens/squad/PanelPopupRepair.h"

#include <algorithm>

#include "alliance/events/EventSetData.h"
#include "alliance/events/SetItems.h"
#include "characters/CharacterDetails.h"
#include "characters/PlayerInventory.h"
#include "config/Localization.h"
#include "economy/Boosts.h"
#include "economy/HealReviveKits.h"
#include "economy/ItemInventory.h"
#include "economy/Warehouse.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "fight/audio/AudioManager.h"
#include "fight/events/TutorialEvents.h"
#include "fight/match/Fight.h"
#include "save/PlayerData.h"
#include "screens/alliance/events/PanelPopupBattlegroupUserStats.h"
#include "screens/events/PanelMenuSquadInfoEvents.h"
#include "screens/items/ItemLook.h"
#include "screens/items/ItemShop.h"
#include "screens/items/PanelMenuItemTeamObject.h"
#include "screens/loot/ItemUse.h"
#include "screens/squad/RepairPlan.h"
#include "ui/TileList.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupRepair);
LAYOUT_CLASS(PanelPopupRepairObject);

namespace {

PlayerInventory& OwnItems() { return *PlayerData::Instance->m_PlayerInventory; }

// The tile at that place; made when there was none yet.
template <class Tile>
Tile* TileAt(std::vector<Ref<Tile>>& tiles, std::size_t index, UIGrid& grid, const char* resource) {
    return index == tiles.size() ? AddTile(tiles, resource, grid) : tiles[index].Get();
}

bool ForSale(const ItemInfo& item) { return ItemShop::Price(item).Valid(); }

}  // namespace

// ---- a thing to use ----

void PanelPopupRepairObject::EnableKit(const ItemInfo& item, Callback<> chosen) {
    _chosen = std::move(chosen);
    spriteIcon->SetSprite(ItemLook::GetIcon(item));
    spriteIcon->SetColor(ItemLook::GetIconColor(item));
    bool units = item.Item != eItemCategory::BOOSTS && item.Subtype2 == Number(eHealKitValueType::HEALTH_UNITS);
    labelAmount->SetText(fmt::format("+{}{}", item.Value, units ? "" : "%"));
    Currency price = item.Quantity > 0 ? Currency() : ItemShop::Price(item);
    SetActive(spritePrice, price.Valid());
    spritePrice->SetSprite(ItemLook::GetCurrencyIcon(price.Type, true));
    labelCount->SetText(price.Valid() ? fmt::format("{}", int(price.Amount)) : fmt::format("x{}", item.Quantity));
    Object().SetActive(true);
}

void PanelPopupRepairObject::OnButton_Select() { _chosen(); }

// ---- the popup ----

void PanelPopupRepair::ShowPopup(const Ptr<CharacterDetails>& robot) {
    UISounds::Play("Popup");
    _robot = robot;
    Filled();
}

void PanelPopupRepair::ShowCashBoosts() {
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupRepair>("PanelPopupRepair", "", {});
    if (!popup) return;
    popup->_boosts = true;
    popup->ShowPopup({});
}

void PanelPopupRepair::Refresh() {
    buttonPage->SetActive(bool(_robot));
    labelTitle->SetText(_boosts ? Localize("k_REPAIR_BOOSTS") : ToUpper(_robot->GetNameDisplay()));
    labelPage->SetText(Localize(_boosts ? "k_REPAIR_KITS" : "k_REPAIR_BOOSTS"));
    LoadTeam();
    ItemInfo before = Chosen() ? *Chosen() : ItemInfo();
    LoadItems();
    SetActive(labelEmpty, _items.empty());
    auto same = std::ranges::find_if(_items, [&](const ItemInfo& item) { return item.Equals(before); });
    Choose(same == _items.end() ? 0 : std::size_t(same - _items.begin()));
    ShowPlan();
    if (!_items.empty()) return;
    if (SetItems::AreSpent()) return labelEmpty->SetText(Localize("k_BG_ITEMS_SPENT"));
    const char* whole = _team.size() > 1 ? "k_ALL_WRESTLER_HEALED" : "k_WRESTLER_HEALED";
    labelEmpty->SetText(Localize(_boosts                       ? "k_REPAIR_NO_BOOSTS"
                                 : RepairKits::IsHurt(*_robot) ? "k_UI_NO_KITS"
                                                               : whole));
}

// What is held comes first, then what can be bought.
void PanelPopupRepair::LoadItems() {
    _items.clear();
    auto add = [this](ItemInfo item, int held) {
        item.Quantity = held;
        if ((held > 0 || ForSale(item)) && SetItems::Left(item) > 0) _items.push_back(std::move(item));
    };
    if (_boosts) {
        for (auto& boost : Warehouse::All<BoostBase>())
            if ((boost->m_eBoostType == eBoostType::CASH_MULTIPLIER_BOOST) == !_robot &&
                boost->m_eBoostID != eBoostID::ATK_BOOST_ROUND_BASED_FIGHT_1)
                add({eItemCategory::BOOSTS, Number(boost->m_eBoostID), Number(boost->m_eBoostType),
                     int(boost->m_Param1)},
                    OwnItems().Count({eItemCategory::BOOSTS, boost->m_eBoostID}));
    } else {
        for (const ItemInfo& kit : RepairKits::For(_robot)) add(kit, kit.Quantity);
    }
    std::ranges::stable_partition(_items, [](const ItemInfo& item) { return item.Quantity > 0; });
    UIGrid& grid = _boosts ? *gridBoosts : *gridKits;
    auto& tiles = _boosts ? boostObjects : kitObjects;
    gridBoosts->Object().SetActive(_boosts);
    gridKits->Object().SetActive(!_boosts);
    for (std::size_t i = 0; i < _items.size(); ++i)
        TileAt(tiles, i, grid, "03_UI_Assets/Prefabs/Popup/PanelPopupRepairObject")
            ->EnableKit(_items[i], {this, [this, i] { Choose(i); }});
    for (std::size_t i = _items.size(); i < tiles.size(); ++i) tiles[i]->DisableKit();
    grid.Reposition();
}

// Its squad; a touch turns to another robot.
void PanelPopupRepair::LoadTeam() {
    _team = _boosts ? RepairKits::Robots() : RepairKits::Squad(_robot);
    for (std::size_t i = 0; i < _team.size(); ++i) {
        auto* tile = TileAt(teamObjects, i, *gridRobots, "03_UI_Assets/Prefabs/Menu/PanelMenuItemTeamObject");
        tile->EnableTeam(_team[i], {this, [this, robot = _team[i]] {
                                        _robot = robot;
                                        Refresh();
                                    }});
        tile->SelectTeam(_team[i] == _robot && _team.size() > 1);
    }
    for (std::size_t i = _team.size(); i < teamObjects.size(); ++i) teamObjects[i]->DisableTeam();
    gridRobots->Reposition();
}

void PanelPopupRepair::ChooseKit(eHealKitType type) {
    auto kit = std::ranges::find_if(_items, [type](const ItemInfo& item) {
        return item.Item == eItemCategory::HEAL_REVIVE_KIT && item.Subtype1 == Number(type);
    });
    if (!_boosts && kit != _items.end()) Choose(std::size_t(kit - _items.begin()));
}

void PanelPopupRepair::Choose(std::size_t index) {
    _chosen = index;
    auto& tiles = _boosts ? boostObjects : kitObjects;
    for (std::size_t i = 0; i < tiles.size(); ++i) tiles[i]->Select(i == index);
    SetAmount(1);
}

// More than helps can't be chosen.
void PanelPopupRepair::SetAmount(int amount) {
    const ItemInfo* item = Chosen();
    int most = item && !_boosts ? std::min(item->Quantity, RepairKits::Most(*item, _robot)) : 1;
    _amount = std::clamp(amount, 1, std::max(most, 1));
    objAmount->SetActive(most > 1);
    labelAmount->SetText(fmt::format("{} / {}", _amount, most));
    ShowEffect();
}

void PanelPopupRepair::ShowEffect() {
    const ItemInfo* item = Chosen();
    bool held = item && item->Quantity > 0;
    buttonUse->SetActive(held);
    buttonBuy->SetActive(item && !held);
    std::string title = item ? ItemLook::GetTitle(*item) : "";
    labelKit->SetText(_boosts ? "" : title);
    labelInfo->SetText(item && _boosts ? title + "\n" + BoostInfo(*item) : "");
    if (item && !held) {
        Currency price = ItemShop::Price(*item);
        labelBuy->SetText(fmt::format("{}", int(price.Amount)));
        spriteBuy->SetSprite(ItemLook::GetCurrencyIcon(price.Type, true));
    }
    auto targets = item && !_boosts ? RepairKits::Targets(*item, _robot) : RepairKits::Robots();
    for (std::size_t i = 0; i < _team.size(); ++i) {
        bool helps = std::ranges::count(targets, _team[i]) > 0;
        teamObjects[i]->RefreshTeam(helps ? RepairKits::HealthAfter(*item, *_team[i], _amount) / _team[i]->m_Health
                                          : 0);
    }
}

std::string PanelPopupRepair::BoostInfo(const ItemInfo& boost) const {
    auto running = OwnItems().GetActiveBoostOfType(eBoostType(boost.Subtype2));
    if (!running) return ItemLook::GetDesc(boost);
    return Localize("k_REPAIR_RUNNING", ItemLook::GetTitle({eItemCategory::BOOSTS, Number(running->m_eBoostID), 0}),
                    ItemLook::GetTimer(std::max<std::int64_t>(running->BoostTimer().UpdateTime(), 0)));
}

// ---- the buttons ----

void PanelPopupRepair::OnButton_Add() { SetAmount(_amount + 1); }
void PanelPopupRepair::OnButton_Subtract() { SetAmount(_amount - 1); }

void PanelPopupRepair::OnButton_Page() {
    _boosts = !_boosts;
    Refresh();
}

void PanelPopupRepair::OnButton_Use() {
    const ItemInfo* item = Chosen();
    if (InTransition() || !item || item->Quantity < 1) return;
    if (!_boosts) return UseKit();
    auto ended = ItemInventory::GetBoostTypesOverridden(eBoostType(item->Subtype2));
    if (!OwnItems().m_ItemsInventory->GetActiveBoostsOfTypes(ended).empty()) return ItemUse::Ask(*item);
    ItemUse::Use(*item);
    Refresh();
}

void PanelPopupRepair::UseKit() {
    if (RepairKits::Use(*Chosen(), _robot, _amount)) AfterRepair();
}

void PanelPopupRepair::AfterRepair() {
    UISounds::Play("Healing");
    if (AudioManager::Instance() && !std::exchange(Fight::Current().isHealVOPlayed, true))
        AudioManager::Instance()->PlayVO(eAudioSource::VOICE_COMM2, "Heal", false, false, 0);
    PanelMenuSquadInfoEvents::OnItemsRefreshEvent();
    auto next = std::ranges::find_if(_team, [](auto& robot) { return RepairKits::IsHurt(*robot); });
    if (!RepairKits::IsHurt(*_robot) && next != _team.end()) _robot = *next;
    Refresh();
}

void PanelPopupRepair::ShowPlan() {
    RepairPlan plan(_boosts ? RepairKits::Robots() : _team);
    Currency price = plan.Price();
    const UserStats* used = SetItems::Used();
    // The lesson is about single kits; where they are counted, the player spends each by himself.
    buttonAll->SetActive(!plan.IsEmpty() && !TutorialEvents::Active() && !used);
    SetActive(labelLimit, used != nullptr);
    labelLimit->SetText(used ? Localize("k_BG_ITEMS_USED", PanelMenuBattlegroupStatObject::ItemsUsed(*used)) : "");
    SetActive(spriteAll, price.Valid());
    labelAll->SetText(Localize("k_REPAIR_ALL") + (price.Valid() ? FormatText(": {0:n0}", price.Amount) : ""));
}

void PanelPopupRepair::OnButton_All() {
    if (!InTransition() && !_boosts) RepairPlan(_team).CarryOut({this, &PanelPopupRepair::AfterRepair});
}

void PanelPopupRepair::OnButton_Buy() {
    if (InTransition() || !Chosen()) return;
    ItemShop::Buy(*Chosen(), {this, [this] {
                                  UISounds::Play("Purchased");
                                  Refresh();
                              }});
}
