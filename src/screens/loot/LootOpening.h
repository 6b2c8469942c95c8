#pragma once
#include <vector>

#include "engine/scene/Component.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInventory.h"

class PanelMenuLootOpen;

// Opens loot cases: plays the animation, and gives the player what the cases contain.
class LootOpening : public Component {
public:
    void Init(PanelMenuLootOpen& overlay);
    // `all`: plays the animation for several cases, even if there is only one.
    void Open(const std::vector<GachaType>& cases, bool all);
    bool LootActive() const { return lootActive; }
    void BreakOff();

private:
    Routine DelayedLootOpen(GachaType id);
    Routine DelayedLootOpenAll(std::vector<GachaType> ids);
    Routine DelayedLootEnter(GachaType id);
    Routine DelayedLootReroll(GachaType id);
    Routine DelayedLootDraw(GachaType id);
    Routine DelayedLootCharacter(GachaType id, Ptr<GachaItem> item);
    Routine DelayedLootItem(Ptr<GachaItem> item);
    Routine DelayedMonitorStop();
    Routine DelayedLootSkip(const char* hint);
    Routine Beat(float seconds);
    bool Hurried() const { return lootSkip || skipAll; }
    Routine DelayedPopups();
    LootRoll Claim(GachaType id, bool all);
    void Reroll(GachaType id);
    void ShowRewards(const std::vector<Ptr<GachaItem>>& items);
    void SayCharacter(GachaType id, const Ptr<GachaItem>& item);
    void Begin();
    void End();
    void Close();

    Ref<PanelMenuLootOpen> overlay_;
    LootRoll roll;
    bool lootActive = false, lootSkip = false, skipAll = false;
    bool rerollSelected = false, rerollActive = false;
    std::vector<Ptr<GachaItem>> robots_;  // robots just won, for which the store may offer something
    int sameGachaOpenCnt = 1;             // draws from the current case, second tries included
};
