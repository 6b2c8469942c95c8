#include "screens/loot/PanelMenuLootItemList.h"

#include <algorithm>

#include "core/ItemCategory.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "player/items/Boosts.h"
#include "robots/ItemBase.h"
#include "screens/items/ItemKind.h"
#include "screens/items/PanelMenuFilterObject.h"
#include "screens/squad/RobotPlate.h"

LAYOUT_CLASS(PanelMenuLootItemList);

void PanelMenuLootItemList::InitList(Tiles tiles) {
    tiles_ = std::move(tiles);
    gridItems->scrollbar = objScrollbar;
    filterSort = {{eFilterSort::TYPE, {true, 1}}};
    Measure();
    gridItems->Init(Rows, scrollItems->Panel().Height(), {this, [this](int tile, int row) {
                                                              int line = gridItems->maxPerLine;
                                                              for (int i = 0;
                                                                   i < line && tile + i < int(entries_.size()); ++i)
                                                                  Show(tile + i, row * line + i);
                                                          }});
    filterObj = &Layout::Make<PanelMenuFilterObject>(*objFilterPanel);
    if (!filterObj) return;
    filterObj->widthBeside = RobotPlate::Room();
    PanelMenuFilterObject::OnFilterToggle toggle(this, [this](bool, int columns, float) {
        itemMax = int(entries_.size()) / std::max(columns, 1) * columns;  // only as many tiles as fill whole rows
        tiles_.filterToggled();
    });
    filterObj->InitFilters(eFilterMode::INVENTORY, filterSort, filterTypes, gridItems.Get(), nullptr, toggle,
                           {this, [this] { tiles_.reload(); }});
    UIRoot::OnResize.Add(this, [this] {
        Measure();
        if (Object().IsActiveInScene()) tiles_.reload();
    });
}

void PanelMenuLootItemList::Measure() {
    const float beside = RobotPlate::Room();
    if (filterObj) filterObj->widthBeside = beside;
    int columns = std::max(1, int((UIRoot::Screen().x - beside) / gridItems->cellWidth));
    gridItems->maxPerLine = columns;
    float x = beside / 2 - gridItems->cellWidth * float(columns - 1) / 2;
    gridItems->transform().SetLocalPosition({x, gridItems->transform().LocalPosition().y, 0});
    while (int(entries_.size()) < Rows * columns) {
        SceneObject* tile = tiles_.make(&gridItems->Object());
        if (!tile) return;
        tile->name = fmt::format("{:02}_Item", entries_.size());
        entries_.push_back(-1);
    }
    itemMax = Rows * columns;
}

void PanelMenuLootItemList::Show(int tile, int entry) {
    int& shown = entries_[std::size_t(tile)];
    shown = entry < total_ && tile < itemMax ? entry : -1;
    tiles_.show(tile, shown);
}

void PanelMenuLootItemList::ShowList(int total, bool any) {
    total_ = total;
    for (std::size_t i = 0; i < entries_.size(); ++i) Show(int(i), int(i));
    if (filterObj) filterObj->FilterTotal(total, 0, any ? 0 : -1);
    gridItems->Reposition(total, 0);
    scrollItems->ResetPosition();
}

bool PanelMenuLootItemList::IsFilterOpen() const { return filterObj && filterObj->FilterActive(); }

bool PanelMenuLootItemList::CloseFilter() {
    if (!IsFilterOpen()) return false;
    filterObj->FilterToggle(false);
    return true;
}

// Whether the item matches the filters that the player has chosen. Several kinds of items may share one filter.
bool PanelMenuLootItemList::Passes(const ItemInfo& item) const {
    const ItemKind& kind = ItemKind::Of(item.Item);
    eItemCategory family = kind.filter == eItemCategory::NONE ? item.Item : kind.filter;
    auto listed = [this](eFilterType type, int value) {
        const std::vector<int>* chosen = filterTypes.Find(type);
        return !chosen || std::ranges::count(*chosen, value) > 0;
    };
    return listed(eFilterType::TYPE, Number(family)) && listed(eFilterType::TIER, item.Tier) &&
           listed(eFilterType::CLASS, kind.classOf ? kind.classOf(item) : 0);
}

bool PanelMenuLootItemList::ComesBefore(const ItemInfo& a, const ItemInfo& b) const {
    for (auto& [key, info] : filterSort) {
        if (!info.Active) continue;
        auto value = [key = key](const ItemInfo& item) {
            return key == eFilterSort::TIER   ? item.Tier
                   : key == eFilterSort::TYPE ? ItemBase::GetItemOrder(item.Item)
                                              : 0;
        };
        return info.Direction < 0 ? value(a) < value(b) : value(a) > value(b);
    }
    return false;
}
