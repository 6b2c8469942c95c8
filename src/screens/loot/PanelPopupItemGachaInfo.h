#pragma once
#include <vector>

#include "economy/Gacha.h"
#include "ui/PopUpBase.h"

class PanelMenuItemObject;

// One group of what a case may give, with its chance. A long group shows its pages in turn.
class PanelPopupItemGachaInfoObject : public engine::UIView {
public:
    static constexpr float TIME_TOGGLE = 2.75f;
    static constexpr std::size_t INIT_ITEMS = 6;

    void InitInfo(int index, const GachaItemInfoGroup& info);

private:
    WIDGET(SceneObject, objTitleDefault);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelProbability);
    WIDGET(SceneObject, objTitleFeatured);
    WIDGET(UIGrid, gridItems);
    WIDGETS(UILabel, labelItems);
    WIDGET(UILabel, labelPageNo);

    void ShowPage(int page);
    Routine DelayedUpdateContents(int index);
    GachaItemInfoGroup _info;
    int contentIndexMax = 0;
    std::vector<Ref<PanelMenuItemObject>> itemObjects;
};

// All that a case may give, and how likely.
class PanelPopupItemGachaInfo : public PopUpBase {
public:
    void ShowPopup(const Gacha& gacha);

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UIGrid, gridContents);
    WIDGET(UIScrollView, scrollContents);
    WIDGET(SceneObject, objHidden);  // a case that keeps its chances to itself
};
