#pragma once
#include "engine/widgets/Widgets.h"

class PanelGameDodgeMeter : public engine::UIView {
public:
    void Start() override { dodgeBar->SetValue(1); }

protected:
    WIDGET(UIProgressBar, dodgeBar);
};
