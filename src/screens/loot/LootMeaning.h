#pragma once
#include <string>

class ItemInfo;

// What an item that the player has just won means for the squad: who can use it, and how much it helps.
struct LootMeaning {
    static std::string Of(const ItemInfo& item);
};
