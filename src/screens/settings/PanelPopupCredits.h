#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

// Whose work the game is, and on whose it stands.
class PanelPopupCredits : public PopUpBase {
public:
    static void Open();

protected:
    WIDGET(UIScrollView, scrollCredits);
};
