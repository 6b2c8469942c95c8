#pragma once
#include <vector>

#include "engine/widgets/Layout.h"
#include "engine/widgets/Widgets.h"

// One more tile of that layout in the grid.
template <class Tile>
Tile* AddTile(std::vector<Ref<Tile>>& tiles, std::string_view resource, engine::UIGrid& grid) {
    tiles.push_back(Layout::Create<Tile>(resource, &grid.Object()));
    return tiles.back().Get();
}
