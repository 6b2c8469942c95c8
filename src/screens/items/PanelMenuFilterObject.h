#pragma once
#include <algorithm>

#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"
#include "screens/items/FilterTypes.h"

class PanelMenuFilterSortObject;
class PanelMenuFilterTypeObject;
class UIGridWrap;

// The panel that slides in beside a long list, and with which the player sorts and filters the list.
class PanelMenuFilterObject : public engine::UIView {
public:
    using OnFilterToggle = Callback<bool /*open*/, int /*columns left*/, float /*seconds*/>;
    using OnFilterCallback = Callback<>;
    static constexpr float WIDTH_FILTER = 540, TIME_TOGGLE = 0.25f;

    // `sorts` and `filters` belong to the screen. `gridAlt` is an optional second grid below the first, which moves
    // along with it.
    void InitFilters(eFilterMode mode, FilterSorts& sorts, FilterChoices& filters, UIGridWrap* grid,
                     UIGridWrap* gridAlt, OnFilterToggle toggle, OnFilterCallback callback);
    void FilterToggle(bool instant);
    // If the list has `emptyCount` tiles or fewer, the panel says that nothing matches the filters.
    void FilterTotal(int total, int totalAlt, int emptyCount);
    void FilterSort(PanelMenuFilterSortObject& button, eFilterSort sort);
    void FilterType(PanelMenuFilterTypeObject& button, eFilterType type, int index);
    void FilterReset();
    void DestroyFilters();
    bool FilterActive() const { return _active; }
    void LowerButtons(float by);
    float widthBeside = 0;  // width that stays free to the left of the list, even if the filters are closed

    HANDLER(OnButton_FilterToggle);
    HANDLER(OnButton_FilterReset) { FilterReset(); }

private:
    WIDGET(SceneObject, objScroll);
    WIDGET(UIScrollView, panelScroll);
    WIDGET(UITable, tableContent);
    WIDGET(UIGrid, gridSort);
    WIDGET(SceneObject, objClassBasic);
    WIDGET(SceneObject, objFilterTier);
    WIDGET(SceneObject, objFilterRarity);
    WIDGET(SceneObject, objFilterRarityStar5);
    WIDGET(SceneObject, objFilterRarityStar6);
    WIDGET(SceneObject, objFilterType);
    WIDGET(SceneObject, objFilterShow);
    WIDGET(UILabel, labelFilter);
    WIDGET(UISprite, spriteFilterButton);
    WIDGET(SceneObject, buttonFilterToggle);
    WIDGET(UIWidget, buttonFilterReset);
    WIDGET(UILabel, labelFilterEmpty);

    void InitSort();
    void LoadSort(int index, eFilterSort sort, const std::string& text);
    void RefreshFilters();
    eFilterSort DefaultSort() const;
    float WidthLeft() const { return std::max(_active ? WIDTH_FILTER : 0, widthBeside); }
    int Columns() const;
    void Slide(float seconds);
    void Widen(int columns);
    Routine DelayedToggleFilter(bool instant);

    OnFilterToggle _callbackToggle;
    OnFilterCallback _callback;
    bool _active = false;
    int _total = 0, _totalAlt = 0;
    eFilterMode _mode = eFilterMode::SQUAD;
    FilterSorts* _sort = nullptr;
    FilterChoices* _filter = nullptr;
    Ref<UIGridWrap> _grid, _gridAlt;
    glm::vec3 posGrid{0}, posGridAlt{0}, posEmpty{0};
    std::vector<Ref<PanelMenuFilterSortObject>> sortObjects;
};
