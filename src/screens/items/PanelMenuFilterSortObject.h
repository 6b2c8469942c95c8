#pragma once
#include "engine/widgets/Widgets.h"
#include "screens/items/FilterTypes.h"

// A key to sort by. Pressed again, it turns the order round.
class PanelMenuFilterSortObject : public engine::UIView {
public:
    void EnableSort(eFilterSort sort, const std::string& text);
    void ToggleSort(const FilterSortInfo& info);
    void DisableSort() { Object().SetActive(false); }
    eFilterSort Sort() const { return _sort; }
    HANDLER(OnButton_Select);

protected:
    WIDGET(UILabel, labelSort);
    WIDGET(UISprite, spriteSort);
    WIDGET(UISprite, spriteBorder);

private:
    eFilterSort _sort = eFilterSort::RATING;
};
