#pragma once
#include <vector>

#include "player/items/ItemInfo.h"
#include "player/items/StashInventory.h"
#include "screens/frame/UIManager.h"
#include "screens/loot/PanelMenuLootEvents.h"
#include "screens/loot/PanelMenuLootItemList.h"
#include "screens/loot/PanelMenuLootOpen.h"
#include "screens/menu/TabBar.h"
#include "screens/squad/RobotPlate.h"
#include "ui/PanelBase.h"

class LootOpening;
class PanelMenuItemObject;
class PanelMenuLootGachaObject;
class PanelMenuLootStashObject;
struct LootSelectData;

struct StashPile {
    ItemInfo Info;                     // its quantity is the number of items in the pile
    std::vector<StashItemInfo> Items;  // sorted by the time when they expire
    int Selected = 0;
    int Room = 0;  // how many of the chosen items fit into the inventory
};

// The loot screen: the list of loot cases, the vault where they are opened, the inventory, and the stash for items that
// didn't fit into the inventory.
class PanelMenuLoot : public PanelBase, public PanelMenuLootEvents {
public:
    static constexpr float TIME_CONTENTS = 3.5f;
    // A case that is let go farther than this from the left edge of the screen falls into the vault.
    static constexpr float WIDTH_LOOT = 420;

    eLootState State() const { return _state; }
    void ChangeState(eLootState newState, bool instant);
    void ChangeGachaState(eLootGachaState newState);
    // The tile of this kind of case; null if it isn't shown.
    PanelMenuLootSelectObject* GetLootSelectObject(GachaType type) const;
    bool LootDragActive() const { return bool(lootDrag); }
    bool LootActive() const;

    HANDLER(OnButton_GachaStore);
    HANDLER(OnButton_GachaOpen) { OpenLoot({gachaClaim}, false); }
    HANDLER(OnButton_GachaClaimAll);
    HANDLER(OnButton_GachaInfo) { OnInfo(gachaClaim); }
    HANDLER(OnButton_StashLess) { ChangeStashAmount(-1); }
    HANDLER(OnButton_StashMore) { ChangeStashAmount(1); }
    HANDLER(OnButton_StashSell);
    HANDLER(OnButton_StashClaim);
    HANDLER(OnButton_StashClaimInvalid);

private:
    WIDGET(SceneObject, panelGacha);
    WIDGET(UIScrollView, scrollGacha);
    WIDGET(UIGrid, gridGacha);
    WIDGET(SceneObject, panelClaim);
    WIDGET(UIWidget, widgetClaim);
    WIDGET(UIScrollView, scrollClaim);
    WIDGET(UIGrid, gridClaim);
    WIDGET(UILabel, labelClaimName);
    WIDGET(UISprite, spriteClaimCase);
    WIDGET(SceneObject, buttonOpen);
    WIDGET(SceneObject, buttonClaimAll);
    WIDGET(UILabel, labelClaimAll);
    WIDGET(UILabel, labelClaimCases);
    WIDGET(RobotPlate, plate);
    WIDGET(SceneObject, panelInventory);
    WIDGET(PanelMenuLootItemList, listInventory);
    WIDGET(UILabel, labelSeason);
    WIDGET(SceneObject, objInventoryEmpty);
    WIDGET(SceneObject, panelStash);
    WIDGET(PanelMenuLootItemList, listStash);
    WIDGET(SceneObject, objStashEmpty);
    // Leads a player whose inventory or stash is empty to the loot cases.
    HANDLER(OnButton_Cases) { OnLootSubStateChangeEvent(eLootState::GACHA, false); }
    WIDGET(SceneObject, objStashHint);
    WIDGET(SceneObject, objStashAmount);
    WIDGET(UIProgressBar, sliderStash);
    WIDGET(UIWidget, buttonStashLess);
    WIDGET(UIWidget, buttonStashMore);
    WIDGET(SceneObject, buttonStashSell);
    WIDGET(UILabel, labelStashSell);
    WIDGET(SceneObject, buttonStashClaim);
    WIDGET(UILabel, labelStashClaim);
    WIDGET(SceneObject, buttonStashClaimInvalid);
    WIDGET(PanelMenuLootOpen, panelOpen);
    WIDGET(PanelMenuLootReroll, panelReroll);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

    SceneObject* PageOf(eLootState state) const;
    bool ShowsCases() const { return _state == eLootState::GACHA || _state == eLootState::GACHA_SHARDS; }
    bool Busy() const;
    void Load();
    void ShowBars();
    void TogglePlate();
    void EnableSubNavigation(bool enable);
    void ShowBadges();
    void OnBack();
    void LeaveClaim();

    eGachaTabType Tab() const;
    void LoadGachaList(bool fromBeginning);
    void ShowPrize();
    Routine DelayedUpdateGacha();
    void OnInfo(GachaType type);

    void OnClaim(GachaType type, bool instant);
    void LootClaim(GachaType type, bool all);
    std::vector<LootSelectData> Openable() const;
    void LoadGachaLoot();
    void SelectLoot(GachaType type);
    std::vector<GachaType> CasesToOpenTogether() const;
    void ShowOpenTogether();
    void OnDrag(PanelMenuLootSelectObject* tile, bool begins);
    void OpenLoot(const std::vector<GachaType>& cases, bool all);
    void OnOpenToggle(bool open);

    void InitInventory();
    void InitStash();
    void LoadInventory();
    void LoadStash();
    void ShowStash(int tile, int entry);
    void SellStashSelected();
    // The positions of the chosen items in the stash. thatFit: only those for which the inventory has room.
    std::vector<int> StashSelected(bool thatFit) const;
    void OnStashSelect(int index, int indexStash);
    StashPile* StashChosen() { return stashChosen < 0 ? nullptr : &stashPiles[std::size_t(stashChosen)]; }
    void ChangeStashAmount(int by);
    void ShowStashAmount();
    void ShowStashButtons();

    eLootState _state = eLootState::NONE;
    eLootGachaState _stateGacha = eLootGachaState::NONE;
    Ref<LootOpening> opening;
    std::vector<Ref<PanelMenuLootGachaObject>> gachaObjects;
    std::vector<Ref<PanelMenuLootSelectObject>> lootObjects;
    std::vector<LootSelectData> lootList;
    std::vector<Ref<PanelMenuItemObject>> inventoryObjects;
    std::vector<Ref<PanelMenuLootStashObject>> stashObjects;
    std::vector<ItemInfo> inventoryItems;
    std::vector<StashPile> stashPiles;
    int stashChosen = -1;
    GachaType gachaClaim = GachaType::MAX;  // the case that the player looks at
    bool gachaClaimAll = false;             // also offers cases that could still be upgraded
    Ref<PanelMenuLootSelectObject> lootDrag;
    bool isOverVault = false;
    void FollowDrag();
    static bool IsOverVault();
    Callback<> _back;
    TabBar tabs;
};
