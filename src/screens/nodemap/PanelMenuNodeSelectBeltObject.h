#pragma once
#include "engine/widgets/Widgets.h"

enum class eGameMode : int;

// The championship belt of a mode, as long as its bonus runs.
class PanelMenuNodeSelectBeltObject : public engine::UIView {
public:
    void InitBelt(eGameMode mode);
    HANDLER(OnButton_Info);

protected:
    WIDGET(UISprite, spriteBelt);
    WIDGET(UILabel, labelTimer);

private:
    Routine DelayedUpdateBelt();
    eGameMode gameMode{};
};
