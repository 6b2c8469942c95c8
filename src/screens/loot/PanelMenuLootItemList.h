#pragma once
#include <functional>
#include <vector>

#include "engine/widgets/Widgets.h"
#include "player/items/ItemInfo.h"
#include "screens/items/FilterTypes.h"
#include "ui/UIGridWrap.h"

class PanelMenuFilterObject;

// A scrolling grid of the items in the inventory or the stash, with a panel to sort and filter them.
class PanelMenuLootItemList : public engine::UIView {
public:
    static constexpr int Rows = 5;
    struct Tiles {
        std::function<SceneObject*(SceneObject* parent)> make;
        std::function<void(int tile, int entry)> show;  // an entry of -1 leaves the tile empty
        std::function<void()> reload;
        std::function<void()> filterToggled;
    };

    void InitList(Tiles tiles);
    void ShowList(int total, bool any);
    bool CloseFilter();  // false if the filters were closed already
    bool IsFilterOpen() const;

    bool Passes(const ItemInfo& item) const;
    bool ComesBefore(const ItemInfo& a, const ItemInfo& b) const;

private:
    WIDGET(UIScrollView, scrollItems);
    WIDGET(UIGridWrap, gridItems);
    WIDGET(UIScrollBarWrap, objScrollbar);
    WIDGET(SceneObject, objFilterPanel);

    void Measure();
    void Show(int tile, int entry);
    Tiles tiles_;
    std::vector<int> entries_;
    int itemMax = 999, total_ = 0;
    Ref<PanelMenuFilterObject> filterObj;
    FilterSorts filterSort;
    FilterChoices filterTypes;
};
