#pragma once
#include <vector>

#include "engine/base/Event.h"

class RewardItem;

// Whatever doesn't fit into a full purse is lost. So the player is asked before collecting, once for each purse that
// would overflow. `take` is called if the player agrees to all of it, and at once if there is room.
struct FullPurses {
    static void Ask(const std::vector<RewardItem>& items, const Callback<>& take);
};
