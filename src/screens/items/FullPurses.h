#pragma once
#include <vector>

#include "engine/base/Event.h"

class RewardItem;

// The player can keep only a limited amount of each currency, and loses the rest. So the player is asked before
// collecting more. `take` is called if the player agrees, and at once if there is room.
struct FullPurses {
    static void Ask(const std::vector<RewardItem>& items, const Callback<>& take);
};
