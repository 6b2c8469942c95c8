#pragma once
#include <vector>

#include "engine/widgets/Layout.h"
#include "engine/widgets/Widgets.h"

// The tiles stand in the middle when the window holds them all, else the first one is seen first.
inline void ShowFromBeginning(engine::UIScrollView& scroll, std::size_t tiles, const engine::UIGrid& grid) {
    bool fits = float(tiles) * grid.cellWidth <= scroll.Panel().ClipRect().Width();
    scroll.contentPivot = fits ? engine::Pivot::Center : engine::Pivot::Left;
    scroll.margin = 24;
    scroll.ResetPosition();
}

// One more tile of that layout in the grid.
template <class Tile>
Tile* AddTile(std::vector<Ref<Tile>>& tiles, std::string_view resource, engine::UIGrid& grid) {
    tiles.push_back(Layout::Create<Tile>(resource, &grid.Object()));
    return tiles.back().Get();
}
