#pragma once
#include "core/GachaTypes.h"
#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class GachaItem;
class PanelMenuLootSelectObject;

// The pages of the loot screen, in the order of their tabs.
ENUM(eLootState, NONE = -1, GACHA, GACHA_SHARDS, INVENTORY, STASH)
ENUM(eLootGachaState, NONE = -1, LIST, CLAIM)

struct PanelMenuLootEvents {
    static Event<GachaType> OnAttemptLootInfoEvent;
    static inline Event<GachaType> OnLootChancesShownEvent;  // the player looks at a case's possible content
    static Event<GachaType, bool /*instant*/> OnAttemptLootClaimEvent;
    static Event<PanelMenuLootSelectObject*, bool /*begins*/> OnAttemptLootDragEvent;
    // The next "back" on the page where cases are opened calls the given function, and doesn't go to the list of cases.
    // Raise the event before that page opens.
    static Event<Callback<>> OnLootBackOverrideEvent;
    static Event<GachaType> OnLootSelectEvent;
    static Event<int /*tile*/, int /*position in the stash*/> OnLootStashSelectEvent;
    static Event<eLootState, bool /*instant*/> OnLootSubStateChangeEvent;
    static Event<eLootState> OnLootBadgeUpdateEvent;
    static Event<bool /*open*/, bool /*instant*/> OnLootOpenedToggleEvent;  // the opening of cases begins or ends
    static Event<Ptr<GachaItem>> OnLootOpenedEvent;                   // shows the card of a robot from a loot case
    static Event<> OnLootOpenedResetEvent;                            // hides the card of a robot from a loot case
    static Event<Callback<bool /*again*/>> OnAttemptLootRerollEvent;  // asks whether the player wants a second draw
    static Event<> OnLootSkipEvent, OnLootSkipAllEvent;  // goes to the opening's next part, or to its result
};
