#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

class FeaturedCharacters;

// The robots that bring more points this season, and how many.
class PanelPopupFeaturedHeadliner : public PopUpBase {
public:
    static void Open(const FeaturedCharacters& stars);

protected:
    WIDGET(UILabel, labelDesc);
    WIDGET(UIGrid, gridCharacters);
};
