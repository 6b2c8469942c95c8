#pragma once
#include <vector>

#include "engine/base/Event.h"

class RewardItem;

// Whatever doesn't fit into a full purse is lost, so the player is asked before collecting. `take` is called if the
// player agrees, and at once if there is room.
struct FullPurses {
    static void Ask(const std::vector<RewardItem>& items, const Callback<>& take);
};
