#pragma once
#include <string>

#include "player/items/ItemInfo.h"

// Items that the player can use directly from the inventory: boosts, and energy refills while energy is missing.
namespace ItemUse {

bool CanUse(const ItemInfo& item);
void Ask(const ItemInfo& item);  // explains the item, and uses one of it if the player agrees
// A line that names the running boosts that `boost` would end. Empty if it would end none.
std::string WhatEnds(const ItemInfo& boost);
void Use(const ItemInfo& item, int count = 1);  // uses only one boost, whatever `count` is

}  // namespace ItemUse
