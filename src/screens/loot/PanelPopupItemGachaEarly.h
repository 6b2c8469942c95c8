#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

class Gacha;

// A case that can still grow: opened now, it gives what it holds today. The opener hears the button.
class PanelPopupItemGachaEarly : public PopUpBase {
public:
    void ShowPopup(const Gacha& gacha);

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UIGrid, gridInfo);
    WIDGETS(SceneObject, objInfo);  // the warnings; the first is about further steps
};
