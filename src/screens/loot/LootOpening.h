#pragma once
#include <vector>

#include "engine/scene/Component.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInventory.h"

class PanelMenuLootOpen;

// The show of opening loot cases. What comes out belongs to the player from the moment of the draw: the show only tells
// of it, and may end at any time. A touch goes on to its next part, skipping goes on to what came out.
class LootOpening : public Component {
public:
    void Init(PanelMenuLootOpen& overlay);
    void Open(const std::vector<GachaType>& cases, bool all);  // all: without a show for each
    bool LootActive() const { return lootActive; }
    void BreakOff();  // whoever leaves in the middle of the show has what he has drawn

private:
    Routine DelayedLootOpen(GachaType id);
    Routine DelayedLootOpenAll(std::vector<GachaType> ids);
    Routine DelayedLootEnter(GachaType id);
    Routine DelayedLootReroll(GachaType id);
    Routine DelayedLootDraw(GachaType id);
    Routine DelayedLootCharacter(GachaType id, Ptr<GachaItem> item);
    Routine DelayedLootItem(Ptr<GachaItem> item);
    Routine DelayedMonitorStop();
    Routine DelayedLootSkip(const char* hint);  // until the player touches the screen
    Routine Beat(float seconds);
    bool Hurried() const { return lootSkip || skipAll; }
    Routine DelayedPopups();  // until all are closed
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
    std::vector<Ptr<GachaItem>> robots_;  // that have come out, for whom there may be an offer
    int sameGachaOpenCnt = 1;             // draws of the present case
};
