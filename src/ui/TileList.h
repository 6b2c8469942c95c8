#pragma once
#include <vector>

#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/Widgets.h"

// Centres the tiles if they all fit into the window. Otherwise scrolls to the first one.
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

template <class Tile>
Tile& AddTile(std::vector<Ref<Tile>>& tiles, engine::UIGrid& grid) {
    return *tiles.emplace_back(&Layout::Make<Tile>(grid));
}
template <class Tile>
Tile* AddTile(std::vector<Ref<Tile>>& tiles, std::string_view resource, engine::UIGrid& grid) {
    tiles.push_back(Layout::Create<Tile>(resource, &grid.Object()));
    return tiles.back().Get();
}

// Shows `count` tiles in the grid and calls fill(tile, index) for each.
template <class Tile, class Fill>
void ShowTiles(std::vector<Ref<Tile>>& tiles, engine::UIGrid& grid, std::size_t count, Fill fill) {
    while (tiles.size() < count) AddTile(tiles, grid);
    for (std::size_t i = 0; i < tiles.size(); ++i) {
        tiles[i]->Object().SetActive(i < count);
        if (i < count) fill(*tiles[i], i);
    }
    grid.Reposition();
}
