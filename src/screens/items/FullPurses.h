#pragma once
#include <vector>

#include "engine/base/Event.h"

class RewardItem;

// What finds no room in a purse is lost, so the player is asked before he collects: once for each purse that would
// overflow. `take` comes when he agrees to all of it, and at once when there is room.
struct FullPurses {
    static void Ask(const std::vector<RewardItem>& items, const Callback<>& take);
};
