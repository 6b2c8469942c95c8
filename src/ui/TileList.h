#pragma once
#include <vector>

#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/Widgets.h"

// The tiles stand still in the middle when the window holds them all, else the first one is seen first. So they do when
// the window changes its shape.
inline void ShowFromBeginning(engine::UIScrollView& scroll, std::size_t tiles, const engine::UIGrid& grid) {
    auto show = [&scroll, &grid, tiles] {
        bool fits = float(tiles) * grid.cellWidth <= scroll.Panel().ClipRect().Width();
        scroll.contentPivot = fits ? engine::Pivot::Center : engine::Pivot::Left;
        scroll.margin = 24;
        scroll.ResetPosition();
        scroll.SetEnabled(!fits);
    };
    show();
    engine::UIRoot::OnResize.RemoveAll(&scroll);
    engine::UIRoot::OnResize.Add(&scroll, show);
}

// One more tile in the grid.
template <class Tile>
Tile& AddTile(std::vector<Ref<Tile>>& tiles, engine::UIGrid& grid) {
    return *tiles.emplace_back(&Layout::Make<Tile>(grid));
}
// The same with another layout of that class.
template <class Tile>
Tile* AddTile(std::vector<Ref<Tile>>& tiles, std::string_view resource, engine::UIGrid& grid) {
    tiles.push_back(Layout::Create<Tile>(resource, &grid.Object()));
    return tiles.back().Get();
}

// The grid shows so many tiles, each filled by fill(tile, index); those that are left over wait hidden.
template <class Tile, class Fill>
void ShowTiles(std::vector<Ref<Tile>>& tiles, engine::UIGrid& grid, std::size_t count, Fill fill) {
    while (tiles.size() < count) AddTile(tiles, grid);
    for (std::size_t i = 0; i < tiles.size(); ++i) {
        tiles[i]->Object().SetActive(i < count);
        if (i < count) fill(*tiles[i], i);
    }
    grid.Reposition();
}
