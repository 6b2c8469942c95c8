#pragma once
#include "ui/PopUpBase.h"

enum class eCharacterColors : int;

// Shows which class beats which. The classes form a ring, in which each beats the next one.
class PanelPopupClassInfo : public PopUpBase {
public:
    static void Open(eCharacterColors own);

protected:
    WIDGETS(UIWidget, widgetClass);  // one for each class, by the number of the class
    WIDGET(UIWidget, spriteSelect);
    WIDGET(UILabel, labelOwn);
    void ShowPopup(eCharacterColors own);
};
