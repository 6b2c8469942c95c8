#pragma once
#include <string>

class ItemInfo;

// What a thing that the player has just won means for his squad: who can use it, and how far it brings him.
struct LootMeaning {
    static std::string Of(const ItemInfo& item);
};
