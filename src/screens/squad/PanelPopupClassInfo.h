#pragma once
#include "ui/PopUpBase.h"

enum class eCharacterColors : int;

// Which class beats which: they stand in a ring, each stronger than the next one. The robot's own is marked.
class PanelPopupClassInfo : public PopUpBase {
public:
    static void Open(eCharacterColors own);

protected:
    WIDGETS(UIWidget, widgetClass);  // by the number of the class
    WIDGET(UIWidget, spriteSelect);
    WIDGET(UILabel, labelOwn);
    void ShowPopup(eCharacterColors own);
};
