#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

enum class eGameMode : int;

// What a championship belt is worth, as long as its time runs.
class PanelPopupBeltBonus : public PopUpBase {
public:
    static void Open(eGameMode mode);

protected:
    WIDGET(UISprite, spriteBelt);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, multiplier);
    WIDGET(UILabel, timer);

private:
    Routine DelayedUpdateBelt(eGameMode mode);
};
