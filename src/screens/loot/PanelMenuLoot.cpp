#include "screens/loot/PanelMenuLoot.h"

#include "config/Localization.h"
#include "core/GameTypes.h"
#include "fight/menu/MenuManagerEvents.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/ItemInventory.h"
#include "screens/loot/LootOpening.h"
#include "ui/events/MenuEvents.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"
#include "ui/events/ScreenBackEvents.h"
#include "ui/widgets/NewsBadge.h"

LAYOUT_CLASS(PanelMenuLoot);

using Events = PanelMenuLootEvents;
Event<GachaType> Events::OnAttemptLootInfoEvent, Events::OnLootSelectEvent;
Event<GachaType, bool> Events::OnAttemptLootClaimEvent;
Event<PanelMenuLootSelectObject*, bool> Events::OnAttemptLootDragEvent;
Event<int, int> Events::OnLootStashSelectEvent;
Event<eLootState, bool> Events::OnLootSubStateChangeEvent;
Event<eLootState> Events::OnLootBadgeUpdateEvent;
Event<bool, bool> Events::OnLootOpenedToggleEvent;
Event<Ptr<GachaItem>> Events::OnLootOpenedEvent;
Event<> Events::OnLootOpenedResetEvent, Events::OnLootSkipEvent, Events::OnLootSkipAllEvent;
Event<Callback<bool>> Events::OnAttemptLootRerollEvent;
Event<Callback<>> Events::OnLootBackOverrideEvent;

void PanelMenuLoot::InitializePanel() {
    opening = Object().GetOrAdd<LootOpening>();
    panelOpen->Initialize(true);
    panelReroll->Initialize(true);
    opening->Init(*panelOpen);
    InitInventory();
    InitStash();
    for (auto* page : {&panelGacha, &panelClaim, &panelInventory, &panelStash}) (*page)->SetActive(false);

    ScreenBackEvents::OnLootBackEvent.Add(this, &PanelMenuLoot::OnBack);
    OnLootBackOverrideEvent.Add(this, [this](const Callback<>& back) { _back = back; });
    OnAttemptLootInfoEvent.Add(this, &PanelMenuLoot::OnInfo);
    OnAttemptLootClaimEvent.Add(this, &PanelMenuLoot::OnClaim);
    OnLootSelectEvent.Add(this, &PanelMenuLoot::SelectLoot);
    OnAttemptLootDragEvent.Add(this, &PanelMenuLoot::OnDrag);
    OnLootStashSelectEvent.Add(this, &PanelMenuLoot::OnStashSelect);
    OnLootBadgeUpdateEvent.Add(this, [this](eLootState) {
        if (IsShown()) ShowBadges();
    });
    OnLootOpenedToggleEvent.Add(this, [this](bool open, bool) { OnOpenToggle(open); });
    OnLootOpenedEvent.Add(this, [this](const Ptr<GachaItem>& item) { panelOpen->LootOpened(item); });
    OnAttemptLootRerollEvent.Add(this, [this](const Callback<bool>& answer) { panelReroll->EnableReroll(answer); });
    OnLootOpenedResetEvent.Add(this, [this] { panelOpen->LootOpenedReset(); });
    OnLootSubStateChangeEvent.Add(this, [this](eLootState state, bool instant) {
        if (Active() && !instant) PanelMenuSubNavigationEvents::OnAttemptSubNavigationEvent(Number(state));
        else ChangeState(state, instant);
    });
    PlayerInventory::OnInventoryChangedEvent.Add(this, [this] {
        if (!Active() || LootActive()) return;
        ShowBadges();
        if (_state == eLootState::INVENTORY) LoadInventory();
        if (ShowsCases() && _stateGacha == eLootGachaState::LIST) LoadGachaList(false);
    });
    PlayerInventory::OnBoostsChangedEvent.Add(this, [this] {  // boosts change the price for which items are sold
        if (Active() && _state == eLootState::STASH) ShowStashButtons();
    });
    PlayerInventory::OnStashChangedEvent.Add(this, [this] {
        if (!Active()) return;
        ShowBadges();
        if (_state == eLootState::STASH) LoadStash();
    });
}

SceneObject* PanelMenuLoot::PageOf(eLootState state) const {
    if (state == eLootState::NONE) return nullptr;
    if (state == eLootState::INVENTORY) return panelInventory.Get();
    if (state == eLootState::STASH) return panelStash.Get();
    return _stateGacha == eLootGachaState::CLAIM ? panelClaim.Get() : panelGacha.Get();
}

void PanelMenuLoot::ChangeState(eLootState newState, bool) {
    if (newState == _state) return;
    if (SceneObject* page = PageOf(_state)) page->SetActive(false);
    _state = newState;
    if (ShowsCases() && _stateGacha == eLootGachaState::NONE) _stateGacha = eLootGachaState::LIST;
    if (SceneObject* page = PageOf(_state)) page->SetActive(true);
    if (IsShown()) Load();
}

void PanelMenuLoot::ChangeGachaState(eLootGachaState newState) {
    if (newState == _stateGacha) return;
    if (ShowsCases()) PageOf(_state)->SetActive(false);
    _stateGacha = newState;
    if (ShowsCases()) PageOf(_state)->SetActive(true);
    if (IsShown()) Load();
}

void PanelMenuLoot::Load() {
    MenuEvents::OnPageShown("LOOT",
                            ShowsCases() ? fmt::format("{}|{}", NameOf(_state), NameOf(_stateGacha)) : NameOf(_state));
    if (_state == eLootState::INVENTORY) LoadInventory();
    else if (_state == eLootState::STASH) LoadStash();
    else if (_stateGacha == eLootGachaState::CLAIM) LoadGachaLoot();
    else LoadGachaList(true);
    ShowBars();
}

// Hides the robot's name plate on the pages of cases, and while the open filters would cover a part of it.
void PanelMenuLoot::TogglePlate() {
    const auto& list = _state == eLootState::STASH ? listStash : listInventory;
    SetActive(plate, !ShowsCases() && !list->IsFilterOpen());
}

void PanelMenuLoot::ShowBars() {
    bool claims = ShowsCases() && _stateGacha == eLootGachaState::CLAIM;
    UIManager::OnMenuSubstateChangeEvent(claims ? 1 : 0);
    if (claims) MenuManagerEvents::OnCameraTransitionEvent(eMenuView::LOOT);
    else if (ShowsCases()) ShowPrize();
    else plate->ShowBest(eGameMode::NONE);
    TogglePlate();
    if (claims) tabs.Hide();
    else tabs.Show();
    EnableSubNavigation(!claims);
    ShowBadges();
}

void PanelMenuLoot::EnableSubNavigation(bool enable) {
    if (!enable) return PanelMenuSubNavigationEvents::HideTabs();
    auto change = [self = Ref(this)](int index) {
        if (self) self->ChangeState(eLootState(index), false);
        return self && Number(self->_state) == index;
    };
    PanelMenuSubNavigationEvents::OnSubNavigationNavEvent(
        std::max(Number(_state), 0),
        {Localize("k_LOOT_NAV_CASE_MAIN"), Localize("k_LOOT_NAV_CASE_SHARD"), Localize("k_ITEMS"), Localize("k_STASH")},
        change);
}

void PanelMenuLoot::ShowBadges() {
    auto& inventory = *PlayerData::Instance->m_PlayerInventory;
    auto show = [](eLootState tab, int count) {
        PanelMenuSubNavigationEvents::OnRefreshSubNavigationBadgeCount(Number(tab), count);
    };
    show(eLootState::GACHA, inventory.m_ItemsInventory->GetAllGachaClaimStateQuantity(eGachaTabType::MAIN));
    show(eLootState::GACHA_SHARDS, inventory.m_ItemsInventory->GetAllGachaClaimStateQuantity(eGachaTabType::SHARDS));
    show(eLootState::STASH, NewsBadge::Of(0, inventory.m_StashInventory->LosesSoon()));
}

// The page with which the screen opens: the one that was shown last. If only one of the two pages of cases has
// something to open, it takes the place of the other.
static eLootState FirstPage(eLootState last) {
    const ItemInventory& items = *PlayerData::Instance->m_PlayerInventory->m_ItemsInventory;
    bool hasCases = items.GetAllGachaClaimStateQuantity(eGachaTabType::MAIN) > 0,
         hasShards = items.GetAllGachaClaimStateQuantity(eGachaTabType::SHARDS) > 0;
    if (last == eLootState::INVENTORY || last == eLootState::STASH || hasCases == hasShards) return last;
    return hasCases ? eLootState::GACHA : eLootState::GACHA_SHARDS;
}

void PanelMenuLoot::PrepareEnablePanel(bool) {
    if (SceneObject* page = PageOf(_state)) page->SetActive(false);
    _state = FirstPage(_state);
    _stateGacha = eLootGachaState::LIST;
    if (SceneObject* page = PageOf(_state)) page->SetActive(true);
    _back = {};
    if (_state == eLootState::NONE) ChangeState(eLootState::GACHA, false);
    Load();
    CallLater("Start", 0, [this] { RestartRoutine("DelayedUpdateGacha", DelayedUpdateGacha()); });
}

void PanelMenuLoot::PrepareDisablePanel(bool) {
    lootDrag = nullptr;
    TweenAlpha::Begin(&widgetClaim->Object(), 0, 1);
    if (opening->LootActive()) {
        opening->BreakOff();
        panelOpen->Disable(true);
        panelReroll->Disable(true);
        SetActive(widgetClaim, true);
    }
    tabs.Show();
}

bool PanelMenuLoot::Busy() const { return InTransition() || LootActive(); }

void PanelMenuLoot::OnBack() {
    if (InTransition() || lootDrag) return;
    if (panelReroll->Active()) return panelReroll->OnButton_Continue();
    if (opening->LootActive()) return OnLootSkipAllEvent();
    if (_state == eLootState::INVENTORY && listInventory->CloseFilter()) return;
    if (_state == eLootState::STASH && listStash->CloseFilter()) return;
    if (!ShowsCases() || _stateGacha != eLootGachaState::CLAIM) return UIManager::OnMenuQuitPopupEvent();
    LeaveClaim();
}

void PanelMenuLoot::LeaveClaim() {
    if (auto back = std::exchange(_back, {})) back();
    else ChangeGachaState(eLootGachaState::LIST);
}
