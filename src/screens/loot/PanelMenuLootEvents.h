#pragma once
#include "core/GachaTypes.h"
#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class GachaItem;
class PanelMenuLootSelectObject;

// The pages of the loot screen, in the order of its tabs.
ENUM(eLootState, NONE = -1, GACHA, GACHA_SHARDS, INVENTORY, STASH)
ENUM(eLootGachaState, NONE = -1, LIST, CLAIM)

// What the loot screen's parts, its tiles and the opening of a case, tell the screen. Other screens may ask too.
struct PanelMenuLootEvents {
    static Event<GachaType> OnAttemptLootInfoEvent;
    static inline Event<GachaType> OnLootChancesShownEvent;             // what may be in it
    static Event<GachaType, bool /*instant*/> OnAttemptLootClaimEvent;  // to the cases that can be opened now
    static Event<PanelMenuLootSelectObject*, bool /*begins*/> OnAttemptLootDragEvent;
    static Event<Callback<>> OnLootBackOverrideEvent;  // from those cases the way leads back there, once
    static Event<GachaType> OnLootSelectEvent;         // of those that can be opened: this one is looked at
    static Event<int /*tile*/, int /*position in the stash*/> OnLootStashSelectEvent;
    static Event<eLootState, bool /*instant*/> OnLootSubStateChangeEvent;
    static Event<eLootState> OnLootBadgeUpdateEvent;
    static Event<bool /*open*/, bool /*instant*/> OnLootOpenedToggleEvent;  // an opening begins, and ends
    static Event<Ptr<GachaItem>> OnLootOpenedEvent;                         // this robot stands there
    static Event<> OnLootOpenedResetEvent;                                  // and has been looked at
    static Event<Callback<bool /*again*/>> OnAttemptLootRerollEvent;        // the player may try a second time
    static Event<> OnLootSkipEvent, OnLootSkipAllEvent;                     // a tap in an opening
};
