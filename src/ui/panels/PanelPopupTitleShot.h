#pragma once
#include "engine/widgets/Widgets.h"
#include "progression/MatchTypes.h"
#include "ui/PopUpBase.h"

// Tells that the next fight is for the belt.
class PanelPopupTitleShot : public PopUpBase {
public:
    void ShowPopup(eFightType fightType);

protected:
    WIDGET(UISprite, titleIcon);
};
