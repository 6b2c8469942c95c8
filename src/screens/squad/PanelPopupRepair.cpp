#include "screens/squad/PanelPopupRepair.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/BoostTypes.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/Theme.h"
#include "engine/widgets/Widgets.h"
#include "fight/audio/AudioManager.h"
#include "fight/match/Fight.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/Boosts.h"
#include "player/items/HealReviveKits.h"
#include "player/items/ItemFamily.h"
#include "player/items/ItemInventory.h"
#include "player/items/PlayerWallet.h"
#include "player/items/Warehouse.h"
#include "player/store/StoreDataItem.h"
#include "progression/MapPosition.h"
#include "progression/NightlyRepair.h"
#include "progression/SetItems.h"
#include "progression/versus/PvPRivalProgressionData.h"
#include "robots/CharacterDetails.h"
#include "save/PlayerSaveData.h"
#include "screens/alliance/events/PanelPopupBattlegroupUserStats.h"
#include "screens/films/FilmReward.h"
#include "screens/items/ItemKind.h"
#include "screens/items/ItemLook.h"
#include "screens/loot/ItemUse.h"
#include "screens/squad/PanelMenuSquadCardObject.h"
#include "screens/store/StoreLook.h"
#include "shop/ItemShop.h"
#include "shop/RepairPlan.h"
#include "ui/AmountSteps.h"
#include "ui/TileList.h"
#include "ui/UISounds.h"
#include "ui/events/PanelMenuSquadInfoEvents.h"
#include "ui/events/PanelTooltipEvents.h"
#include "ui/events/TutorialEvents.h"

class PanelMenuItemTeamObject : public engine::UIView {
public:
    void EnableTeam(const Ptr<CharacterDetails>& robot, eSquadState rating, Callback<> chosen);
    void DisableTeam() { Object().SetActive(false); }
    void SelectTeam(bool select) { TweenAlpha::Begin(&spriteSelected->Object(), 0.125f, select ? 1 : 0); }
    void RefreshTeam(float share);  // the robot's health after the chosen item, as a share of full health; 0: no change

    HANDLER(OnButton_Select) { _chosen(); }

private:
    WIDGET(SceneObject, objSquad);
    WIDGET(UISprite, spriteSelected);

    Ref<PanelMenuSquadCardObject> squadObject;
    Callback<> _chosen;
};

LAYOUT_CLASS(PanelMenuItemTeamObject);

void PanelMenuItemTeamObject::EnableTeam(const Ptr<CharacterDetails>& robot, eSquadState rating, Callback<> chosen) {
    _chosen = std::move(chosen);
    if (!squadObject) squadObject = &Layout::Make<PanelMenuSquadCardObject>(*objSquad);
    if (squadObject && rating == eSquadState::INFO) squadObject->EnableSquadInfo(robot, RepairKits::StatsOf(robot));
    else if (squadObject) squadObject->Show(rating, robot);
    Object().SetActive(true);
}

void PanelMenuItemTeamObject::RefreshTeam(float share) {
    if (squadObject) squadObject->UpdateHeal(share);
}

LAYOUT_CLASS(PanelPopupRepair);
LAYOUT_CLASS(PanelPopupRepairObject);
LAYOUT_CLASS(PanelMenuItemSelectBoostObject);

namespace {

PlayerInventory& OwnItems() { return *PlayerData::Instance->m_PlayerInventory; }

bool ForSale(const ItemInfo& item) { return ItemShop::Price(item).Valid(); }
bool IsFree(const ItemInfo& item) { return item.Quantity < 1 && ItemShop::ForAFilm(item); }

// For a type of which no boost is running: the icon of the first boost in the list.
std::string IconOf(eBoostType type) {
    if (type == eBoostType::MAX) return "VersusBoost1";
    auto boosts = Warehouse::All<BoostBase>();
    StableSort(boosts, {}, [](auto& boost) { return boost->m_Order; });
    auto first = std::ranges::find(boosts, type, [](auto& boost) { return boost->m_eBoostType; });
    return first == boosts.end() ? "" : (*first)->m_Icon;
}

// The types of boosts on this page of the popup. MAX stands for boosts in versus fights. The page of the wallet has
// them too, because they are what match chips buy.
std::vector<eBoostType> TypesOf(eItemsState state) {
    if (state == eItemsState::VERSUS_BOOST) return {eBoostType::MAX};
    if (state == eItemsState::CURRENCY) return {eBoostType::CASH_MULTIPLIER_BOOST, eBoostType::MAX};
    auto types = EnumValues<eBoostType>();
    std::erase_if(types, [](eBoostType type) {
        return type <= eBoostType::NONE || type >= eBoostType::MAX || type == eBoostType::CASH_MULTIPLIER_BOOST;
    });
    return types;
}

// In modes where robots keep a damage that doesn't count elsewhere, the text speaks of this damage.
std::string ToldHere(const std::string& key, const std::string& time = "") {
    return Localize(key + (CharacterDetails::HasOwnHealth(MapPosition::Here()) ? "_HERE" : ""), time);
}

Ptr<TimedBoost> Running(eBoostType type) {
    if (type == eBoostType::MAX) return OwnItems().GetActiveVersusBoost();
    return OwnItems().GetActiveBoostOfType(type);
}

}  // namespace

void PanelPopupRepairObject::EnableKit(const ItemInfo& item, Callback<> chosen) {
    _chosen = std::move(chosen);
    spriteIcon->SetSprite(ItemLook::GetIcon(item));
    spriteIcon->SetColor(ItemLook::GetIconColor(item));
    const std::string badge = ItemKind::Of(item.Item).badge;  // marks kits that only count in alliance fights
    SetActive(spriteBadge, !badge.empty());
    if (!badge.empty()) spriteBadge->SetSprite(badge);
    bool isSized = item.Item == eItemCategory::HEAL_REVIVE_KIT;  // there are four sizes of each kind of repair kit
    spriteIcon->transform().SetLocalScale(glm::vec3(isSized ? 0.7f + 0.13f * float(item.Subtype1 % 4) : 1));
    bool isKit = item.Item != eItemCategory::BOOSTS && item.Item != eItemCategory::VERSUS_BOOST;
    bool units = isKit && item.Subtype2 == Number(eHealKitValueType::HEALTH_UNITS);
    int amount = isKit ? item.Value : int(ItemFamily::Find(item).As<TimedBoost>()->m_Param1);
    labelAmount->SetText(FormatText("+{0}{1}", amount, units ? "" : "%"));
    Currency price = item.Quantity > 0 ? Currency() : ItemShop::Price(item);
    const bool isFree = IsFree(item);
    SetActive(spritePrice, isFree || price.Valid());
    spritePrice->SetSprite(isFree ? "IconFilm" : ItemLook::GetCurrencyIcon(price.Type, true));
    labelCount->SetText(isFree          ? Localize("k_BUTTON_FREE")
                        : price.Valid() ? FormatText("{0}", int(price.Amount))
                                        : FormatText("x{0}", item.Quantity));
    labelCount->SetColor(engine::Theme::GetColor(item.Quantity > 0 ? "green" : "gold"));
    Object().SetActive(true);
}

void PanelMenuItemSelectBoostObject::EnableBoost(const std::string& icon, Ptr<TimedBoost> boost) {
    _icon = icon, _boost = std::move(boost);
    bool runs = bool(_boost);
    spriteType->SetSprite(runs ? ItemLook::GetIcon(_boost->Unit()) : _icon);
    spriteType->SetColor(runs ? ItemLook::GetIconColor(_boost->Unit()) : Color(1, 1, 1, 0.25f));
    SetActive(labelTimer, runs);
    if (runs) RestartRoutine("DelayedUpdateBoost", DelayedUpdateBoost());
    else StopRoutine("DelayedUpdateBoost");
}

Routine PanelMenuItemSelectBoostObject::DelayedUpdateBoost() {
    for (std::int64_t left; (left = std::int64_t(_boost->BoostTimer().UpdateTime())) > 0; co_await NextFrame())
        labelTimer->SetText(ItemLook::GetTimer(left));
    EnableBoost(_icon, {});
}

void PanelPopupRepair::ShowPopup(const Ptr<CharacterDetails>& robot, eItemsState state, eSquadState rating) {
    _robot = robot, _state = state, _rating = rating;
    Filled();
}

void PanelPopupRepair::ShowPopup(std::vector<Ptr<CharacterDetails>> offered, const Ptr<CharacterDetails>& robot,
                                 eSquadState rating) {
    _offered = std::move(offered);
    ShowPopup(robot, eItemsState::HEAL_REVIVE, rating);
}

void PanelPopupRepair::InitializePanel() {
    PopUpBase::InitializePanel();
    auto refresh = [this] {  // shows all anew in the next frame, because the item in use may be one of those shown
        if (_robot || !IsAboutKits()) CallLater("Refresh", 0, [this] { Refresh(); });
    };
    NightlyRepair::OnRepaired.Add(this, refresh);
    PlayerInventory::OnBoostsChangedEvent.Add(this, refresh);
    PlayerInventory::OnInventoryChangedEvent.Add(this, refresh);
    PlayerSaveData::OnAdoptedEvent.Add(this, [this] { ClosePopup(true); });  // the new save has other robots
}

void PanelPopupRepair::Appear() {
    TurnToWhoIsHurt();
    Refresh();
    RestartRoutine("DelayedUpdateWait", DelayedUpdateWait());
}

void PanelPopupRepair::Refresh() {
    bool isAboutBoosts = !IsAboutKits();
    // Between the rounds of a fight, the player can't turn to the page with boosts: robots keep the stats with which
    // they began the fight, so a boost would not help them.
    buttonPage->SetActive(_robot && !Fight::Current().IsGoingOn() &&
                          (_state == eItemsState::BOOST || _state == eItemsState::HEAL_REVIVE));
    labelTitle->SetText(isAboutBoosts ? Localize("k_REPAIR_BOOSTS") : ToUpper(_robot->GetNameDisplay()));
    labelPage->SetText(Localize(isAboutBoosts ? "k_REPAIR_KITS" : "k_REPAIR_BOOSTS"));
    LoadActive();
    LoadTeam();
    ItemInfo before = Chosen() ? *Chosen() : ItemInfo();
    LoadItems();
    ShowItems();
    SetActive(labelEmpty, _items.empty());
    ShowWait();
    // An item that was just used up doesn't stay chosen, so that the next press doesn't buy one.
    auto same = std::ranges::find_if(_items, [&](const ItemInfo& item) {
        return item.Equals(before) && (item.Quantity > 0 || before.Quantity < 1);
    });
    // Something is always chosen, because all items share one button.
    if (same == _items.end()) same = std::ranges::find_if(_items, [](auto& item) { return item.Quantity > 0; });
    Choose(same == _items.end() ? 0 : std::size_t(same - _items.begin()));
    ShowPlan();
    if (!_items.empty()) return;
    if (SetItems::AreSpent()) return labelEmpty->SetText(Localize("k_BG_ITEMS_SPENT"));
    labelEmpty->SetText(isAboutBoosts      ? Localize("k_REPAIR_NO_BOOSTS")
                        : _robot->IsHurt() ? Localize("k_UI_NO_KITS")
                                           : WhatIsWhole());
}

std::string PanelPopupRepair::WhatIsWhole() const {
    const bool isAboutAll = _team.size() > 1 && std::ranges::none_of(_team, &CharacterDetails::IsHurt);
    if (isAboutAll ? std::ranges::any_of(_team, &CharacterDetails::IsHurtElsewhere) : _robot->IsHurtElsewhere())
        return ToldHere("k_REPAIR_DONE") + "\n" + ToldHere("k_REPAIR_ELSEWHERE");
    return Localize(isAboutAll ? "k_ALL_WRESTLER_HEALED" : "k_WRESTLER_HEALED");
}

void PanelPopupRepair::ShowWait() {
    constexpr std::size_t Row = 8;
    const bool isShown = IsAboutKits() && _robot->IsHurt() && !_items.empty() && _items.size() <= Row;
    SetActive(labelWait, isShown);
    if (!isShown) return;
    const std::int64_t wait = NightlyRepair::TimeUntil(*_robot);
    std::string told = wait > 0 ? ToldHere("k_REPAIR_WAIT", QVAsyncTimer::ToldTime(wait))
                                : Localize("k_REPAIR_WAIT_RIVAL", PvPRivalProgressionData::Current().Title());
    if (_robot->IsHurtElsewhere()) told += " " + ToldHere("k_REPAIR_ELSEWHERE");
    labelWait->SetText(told);
}

Routine PanelPopupRepair::DelayedUpdateWait() {
    for (;; co_await Seconds(1)) ShowWait(), ShowPrice();
}

// First the items that the player has, then those for watching a sponsor's film, then those for sale.
void PanelPopupRepair::LoadItems() {
    const std::vector<ItemInfo> before = std::exchange(_items, {});
    auto add = [this](ItemInfo item, int held) {
        item.Quantity = held;
        if ((held > 0 || ForSale(item) || IsFree(item)) && SetItems::Left(item) > 0) _items.push_back(std::move(item));
    };
    auto addBoost = [&](const TimedBoost& boost) {
        ItemInfo item = boost.Unit();
        add(item, OwnItems().Count(item));
    };
    const bool isAboutCash = _state == eItemsState::CURRENCY;
    if (IsAboutKits())
        for (const ItemInfo& kit : RepairKits::For(_robot)) add(kit, kit.Quantity);
    if (!IsAboutKits() && _state != eItemsState::VERSUS_BOOST) {
        auto boosts = Warehouse::All<BoostBase>();
        StableSort(boosts, {}, [](auto& boost) { return boost->m_Order; });
        for (auto& boost : boosts)
            if ((boost->m_eBoostType == eBoostType::CASH_MULTIPLIER_BOOST) == isAboutCash &&
                boost->m_eBoostID != eBoostID::ATK_BOOST_ROUND_BASED_FIGHT_1)
                addBoost(*boost);
    }
    if (isAboutCash || _state == eItemsState::VERSUS_BOOST)
        for (auto& boost : Warehouse::All<VersusBoostBase>()) addBoost(*boost);
    StableSort(_items, {}, [](const ItemInfo& item) { return item.Quantity > 0 ? 0 : IsFree(item) ? 1 : 2; });
    if (IsAboutKits()) return;
    // The tiles of boosts keep their places while the player uses several.
    StableSort(_items, {}, [&](const ItemInfo& item) {
        return std::ranges::find_if(before, [&](auto& other) { return other.Equals(item); }) - before.begin();
    });
}

void PanelPopupRepair::ShowItems() {
    UIGrid& grid = IsAboutKits() ? *gridKits : *gridBoosts;
    auto& tiles = Tiles();
    gridBoosts->Object().SetActive(!IsAboutKits());
    gridKits->Object().SetActive(IsAboutKits());
    constexpr int Columns = 7;  // a third row would cover the texts, so with more columns the tiles get smaller
    gridBoosts->maxPerLine = std::max(Columns, int(_items.size() + 1) / 2);
    gridBoosts->transform().SetLocalScale(glm::vec3(float(Columns) / float(gridBoosts->maxPerLine)));
    ShowTiles(tiles, grid, _items.size(), [&](auto& tile, std::size_t i) {
        tile.EnableKit(_items[i], {this, [this, i] { Choose(i); }});
    });
}

void PanelPopupRepair::LoadActive() {
    const std::vector<eBoostType> types = IsAboutKits() ? std::vector<eBoostType>() : TypesOf(_state);
    constexpr float Scale = 0.94f, Row = 4;
    gridBoostsActive->transform().SetLocalScale(glm::vec3(Scale * std::min(1.0f, Row / float(types.size()))));
    ShowTiles(activeObjects, *gridBoostsActive, types.size(),
              [&](auto& tile, std::size_t i) { tile.EnableBoost(IconOf(types[i]), Running(types[i])); });
}

RepairKits::Robots PanelPopupRepair::Team() const {
    if (!IsAboutKits()) return {};
    return _offered.empty() ? RepairKits::Squad(_robot) : _offered;
}

void PanelPopupRepair::TurnToWhoIsHurt() {
    auto team = Team();
    auto next = std::ranges::find_if(team, [](auto& robot) { return robot->IsHurt(); });
    if (next != team.end() && !_robot->IsHurt()) _robot = *next;
}

void PanelPopupRepair::LoadTeam() {
    constexpr float Scale = 1.04f;
    constexpr std::size_t Row = 5;
    _team = Team();
    if (_team.size() > Row) std::erase_if(_team, [this](auto& one) { return one != _robot && !one->IsHurt(); });
    gridRobots->transform().SetLocalScale(
        glm::vec3(Scale * std::min(1.0f, float(Row) / float(std::max<std::size_t>(_team.size(), 1)))));
    ShowTiles(teamObjects, *gridRobots, _team.size(), [&](auto& tile, std::size_t i) {
        tile.EnableTeam(_team[i], _rating, {this, [this, robot = _team[i]] {
                                                if (_robot == robot) return;
                                                _robot = robot;
                                                Refresh();
                                            }});
        tile.SelectTeam(_team[i] == _robot && _team.size() > 1);
    });
}

void PanelPopupRepair::ChooseKit(eHealKitType type) {
    auto kit = std::ranges::find_if(_items, [type](const ItemInfo& item) {
        return item.Item == eItemCategory::HEAL_REVIVE_KIT && item.Subtype1 == Number(type);
    });
    if (IsAboutKits() && kit != _items.end()) Choose(std::size_t(kit - _items.begin()));
}

void PanelPopupRepair::Choose(std::size_t index) {
    if (index != _chosen) PanelTooltipEvents::Leave();
    _chosen = index;
    auto& tiles = Tiles();
    for (std::size_t i = 0; i < tiles.size(); ++i) tiles[i]->Select(i == index);
    SetAmount(1);
}

// How many of the chosen item the player can use or buy at once. A sponsor's film gives only one, since its button
// takes the place of the number.
int PanelPopupRepair::Most() const {
    const ItemInfo* item = Chosen();
    if (!item || ForAFilm()) return 1;
    if (item->Quantity < 1) return ItemShop::Most(*item);
    return IsAboutKits() ? std::min(item->Quantity, RepairKits::Most(*item, _robot)) : 1;
}

void PanelPopupRepair::SetAmount(int amount) {
    const int most = Most();
    _amount = std::clamp(amount, 1, std::max(most, 1));
    objAmount->SetActive(most > 1);
    labelAmount->SetText(FormatText("{0} / {1}", _amount, most));
    ShowSteps(*buttonLess, *buttonMore, _amount, 1, most);
    ShowEffect();
}

void PanelPopupRepair::ShowEffect() {
    const ItemInfo* item = Chosen();
    bool held = item && item->Quantity > 0;
    buttonUse->SetActive(held);
    buttonBuy->SetActive(item && !held && ForSale(*item));
    SetActive(buttonFree, bool(ForAFilm()));
    const glm::vec2 beside{410, IsAboutKits() ? 42 : -230};
    buttonFree->SetPlace(beside);
    labelRisen->SetPlace({-374, beside.y});
    objAmount->transform.SetLocalPosition({beside, 0});
    std::string title = item ? ItemLook::GetTitle(*item) : "";
    labelKit->SetText(IsAboutKits() ? title : "");
    labelInfo->SetText(item && !IsAboutKits() ? title + "\n" + BoostInfo(*item) : "");
    ShowPrice();
    auto targets = item && IsAboutKits() ? RepairKits::Targets(*item, _robot) : RepairKits::Robots();
    for (std::size_t i = 0; i < _team.size(); ++i) {
        bool helps = std::ranges::count(targets, _team[i]) > 0;
        const CharacterDetails& robot = *_team[i];
        float health = helps ? RepairKits::HealthAfter(*item, robot, _amount, robot.CurrentHealth()) : 0;
        teamObjects[i]->RefreshTeam(health / robot.FullHealth());
    }
}

void PanelPopupRepair::ShowPrice() {
    Ptr<StoreDataItem> product = Chosen() && Chosen()->Quantity < 1 ? ItemShop::Product(*Chosen(), _amount) : nullptr;
    StoreLook look = product ? StoreLook::Of(*product, _amount) : StoreLook();
    labelRisen->SetText(look.risen);
    labelBuy->SetText(look.price);
    if (!look.priceIcon.empty()) spriteBuy->SetSprite(look.priceIcon);
}

// The product that gives the chosen item for watching a sponsor's film. Null if the player has the item already, or if
// no film gives it.
Ptr<StoreDataItem> PanelPopupRepair::ForAFilm() const {
    return Chosen() && Chosen()->Quantity < 1 ? ItemShop::ForAFilm(*Chosen()) : nullptr;
}

void PanelPopupRepair::OnButton_Free() {
    if (auto product = ForAFilm()) FilmReward::Earn(*product, {this, &PanelPopupRepair::ShowBought});
}

std::string PanelPopupRepair::BoostInfo(const ItemInfo& boost) const {
    const bool isVersus = boost.Item == eItemCategory::VERSUS_BOOST;
    auto running = Running(isVersus ? eBoostType::MAX : eBoostType(boost.Subtype2));
    const std::string does = ItemLook::GetDesc(boost);
    if (!running) return does + (isVersus ? "" : ItemUse::WhatEnds(boost));
    return does + "\n" + Localize("k_REPAIR_RUNNING", ItemLook::GetTitle(running->Unit()));
}

void PanelPopupRepair::OnButton_Page() {
    PanelTooltipEvents::Leave();
    _state = IsAboutKits() ? eItemsState::BOOST : eItemsState::HEAL_REVIVE;
    TurnToWhoIsHurt();
    Refresh();
}

void PanelPopupRepair::OnButton_Use() {
    PanelTooltipEvents::Leave();
    const ItemInfo* item = Chosen();
    if (!item || item->Quantity < 1) return;
    if (IsAboutKits()) return UseKit();
    const bool isOfVersus = item->Item == eItemCategory::VERSUS_BOOST;
    auto ended = ItemInventory::GetBoostTypesOverridden(eBoostType(item->Subtype2));
    if (isOfVersus ? bool(Running(eBoostType::MAX))
                   : !OwnItems().m_ItemsInventory->GetActiveBoostsOfTypes(ended).empty())
        return ItemUse::Ask(*item);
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
    TurnToWhoIsHurt();
    Refresh();
}

void PanelPopupRepair::ShowPlan() {
    RepairPlan plan(IsAboutKits() ? _team : RepairKits::Robots());
    Currency price = plan.Price();
    const auto* used = SetItems::Used();
    // A tutorial teaches single kits, so it has no button to repair all. Where the number of items is limited, the
    // player should choose each one.
    buttonAll->SetActive(!plan.IsEmpty() && !TutorialEvents::Active() && !used);
    for (auto& [label, isHere] : {std::pair{labelLimit, IsAboutKits()}, std::pair{labelBoostLimit, !IsAboutKits()}}) {
        SetActive(label, used && isHere);
        if (used) label->SetText(Localize("k_BG_ITEMS_USED", PanelMenuBattlegroupStatObject::ItemsUsed(*used)));
    }
    SetActive(spriteAll, price.Valid());
    labelAll->SetText(Localize(plan.MakesAllWhole() ? "k_REPAIR_ALL" : "k_REPAIR_PARTLY") +
                      (price.Valid() ? FormatText(": {0:n0}", price.Amount) : ""));
    int kits = plan.OwnKits();
    SetActive(labelOwnKits, kits > 0);
    labelOwnKits->SetText(Localize(kits == 1 ? "k_REPAIR_OWN_KIT" : "k_REPAIR_OWN_KITS", kits));
    const float middle = price.Valid() ? -24 : 0;
    labelAll->SetPlace({middle, kits > 0 ? 14 : 4});
    labelOwnKits->SetPlace({middle, -26});
}

void PanelPopupRepair::OnButton_All() {
    if (!IsAboutKits()) return;
    const Currency price = RepairPlan(_team).Price();
    PlayerData::Instance->m_wallet->Ensure(price.Type, int(price.Amount),
                                           {this, [this](bool isThere) {
                                                if (!isThere) return;
                                                RepairPlan(_team).CarryOut({this, &PanelPopupRepair::AfterRepair});
                                            }});
}

void PanelPopupRepair::OnButton_Buy() {
    if (!Chosen()) return;
    ItemShop::Buy(*Chosen(),
                  {this,
                   [this] {
                       CallLater("Purchased", 0.1f, [] { UISounds::Play("Purchased"); });
                       ShowBought();
                   }},
                  _amount);
}

// Tells the player to press "Use", because a bought item isn't used at once.
void PanelPopupRepair::ShowBought() {
    Refresh();
    if (!Chosen() || Chosen()->Quantity < 1) return;
    std::string text = Localize("k_REPAIR_BOUGHT", ToUpper(Localize("k_BUTTON_USE")));
    PanelTooltipEvents::AttemptShowTooltip(buttonUse.Get(), 2, text, 40, 420, 0.33f, 4);
}
