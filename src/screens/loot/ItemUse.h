#pragma once
#include <string>

#include "player/items/ItemInfo.h"

// What the player can use right from his shelves: boosts, and energy while some is missing.
namespace ItemUse {

bool CanUse(const ItemInfo& item);
void Ask(const ItemInfo& item);                 // says what it does, and uses one if he wants to
std::string WhatEnds(const ItemInfo& boost);    // a line about the boosts whose place it would take
void Use(const ItemInfo& item, int count = 1);  // boosts are used one by one

}  // namespace ItemUse
