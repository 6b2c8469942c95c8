#pragma once
#include <functional>
#include <vector>

#include "engine/widgets/Widgets.h"
#include "player/items/ItemInfo.h"
#include "screens/items/FilterTypes.h"
#include "ui/UIGridWrap.h"

class PanelMenuFilterObject;

// The player's things, or those in the stash, in a long grid of few tiles, with the panel that sorts and filters them.
class PanelMenuLootItemList : public engine::UIView {
public:
    static constexpr int Rows = 5;
    struct Tiles {
        std::function<SceneObject*(SceneObject* parent)> make;
        std::function<void(int tile, int entry)> show;  // -1: nothing
        std::function<void()> reload;                   // the choice has changed
    };

    void InitList(Tiles tiles);
    void ShowList(int total, bool any);
    bool CloseFilter();  // false when it was closed

    bool Passes(const ItemInfo& item) const;  // by the player's choice
    bool ComesBefore(const ItemInfo& a, const ItemInfo& b) const;

private:
    WIDGET(UIScrollView, scrollItems);
    WIDGET(UIGridWrap, gridItems);
    WIDGET(UIScrollBarWrap, objScrollbar);
    WIDGET(SceneObject, objFilterPanel);

    void Measure();
    void Show(int tile, int entry);
    Tiles tiles_;
    std::vector<int> entries_;  // of each tile
    int itemMax = 999, total_ = 0;
    Ref<PanelMenuFilterObject> filterObj;
    FilterSorts filterSort;
    FilterChoices filterTypes;
};
