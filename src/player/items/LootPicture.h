#pragma once
#include <string>

#include "engine/base/Color.h"

// Up to three sprites in layers. The top one keeps its own colours.
struct LootPicture {
    std::string base, mark, top;
    Color color = Color::White, markColor = Color::White;
};
