#pragma once
#include <string>

#include "engine/base/Color.h"

// Of a loot case, its shards or its keys: up to three sprites, one over the other. The uppermost has colours of its
// own.
struct LootPicture {
    std::string base, mark, top;
    Color color = Color::White, markColor = Color::White;
};
