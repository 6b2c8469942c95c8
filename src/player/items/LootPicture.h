#pragma once
#include <string>

#include "engine/base/Color.h"

// The picture of a loot case or its shards: up to three sprites in layers. The top one keeps its own colours.
struct LootPicture {
    std::string base, mark, top;
    Color color = Color::White, markColor = Color::White;
};
