#pragma once
#include "engine/widgets/Widgets.h"

class PanelGameDodgeMeter : public engine::UIView {
public:
    void Start() override { dodgeBar->SetValue(1); }

protected:
    WIDGET(UIProgressBar, dodgeBar);
};

class PanelGameBattleMeter : public engine::UIView {
public:
protected:
    WIDGET(UIProgressBar, barBattleGauge);
    WIDGET(SceneObject, sp2Go);  // shown while that level is locked
    WIDGET(SceneObject, sp3Go);
};

// Marks the object of a health display.
class HealthHUD : public engine::UIView {};
