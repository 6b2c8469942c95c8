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

// Things in the stash that are alike, on one tile. So many of them are to be sold or taken back.
struct StashPile {
    ItemInfo Info;                     // with their number
    std::vector<StashItemInfo> Items;  // whose time runs out first comes first
    int Selected = 0;
    int Room = 0;  // for so many of those
};

// The loot screen: the player's cases and what he is collecting for, the vault where they are opened, his things, and
// the stash for those that found no room.
class PanelMenuLoot : public PanelBase, public PanelMenuLootEvents {
public:
    static constexpr float TIME_CONTENTS = 3.5f;  // a page of what a case may hold
    // A case pulled so far from the left edge falls into the vault. Less would still be over the list of them.
    static constexpr float WIDTH_LOOT = 420;

    eLootState State() const { return _state; }
    void ChangeState(eLootState newState, bool instant);
    void ChangeGachaState(eLootGachaState newState);
    PanelMenuLootSelectObject* GetLootSelectObject(GachaType type) const;  // among those that can be opened; or null
    bool LootDragActive() const { return bool(lootDrag); }
    bool LootActive() const;  // one is being opened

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
    WIDGET(UISprite, spriteClaimCase);  // where there is no stage
    WIDGET(SceneObject, buttonOpen);
    WIDGET(SceneObject, buttonClaimAll);
    WIDGET(UILabel, labelClaimAll);
    WIDGET(UILabel, labelClaimCases);
    WIDGET(RobotPlate, plate);  // beside what he has
    WIDGET(SceneObject, panelInventory);
    WIDGET(PanelMenuLootItemList, listInventory);
    WIDGET(UILabel, labelSeason);
    WIDGET(SceneObject, objInventoryEmpty);
    WIDGET(SceneObject, panelStash);
    WIDGET(PanelMenuLootItemList, listStash);
    WIDGET(SceneObject, objStashEmpty);
    HANDLER(OnButton_Cases) { OnLootSubStateChangeEvent(eLootState::GACHA, false); }  // which fill both
    WIDGET(SceneObject, objStashHint);                                                // while nothing is chosen
    WIDGET(SceneObject, objStashAmount);  // how many of the pile that was chosen last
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
    std::vector<GachaType> AtOnce() const;  // what the button for several opens
    void ShowAtOnce();
    void OnDrag(PanelMenuLootSelectObject* tile, bool begins);
    void OpenLoot(const std::vector<GachaType>& cases, bool all);
    void OnOpenToggle(bool open);

    void InitInventory();
    void InitStash();
    void LoadInventory();
    void LoadStash();
    void ShowStash(int tile, int entry);
    void SellStashSelected();
    std::vector<int> StashSelected(bool thatFit) const;  // their positions in the stash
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
    int stashChosen = -1;                   // the pile that was pressed last
    GachaType gachaClaim = GachaType::MAX;  // the one that is looked at
    bool gachaClaimAll = false;             // those too that may still grow
    Ref<PanelMenuLootSelectObject> lootDrag;
    bool isOverVault = false;  // the case that he drags
    void FollowDrag();
    static bool IsOverVault();  // the finger
    Callback<> _back;
    TabBar tabs;
};
