#pragma once
#include "economy/GachaTypes.h"
#include "engine/widgets/Widgets.h"

// The free loot cases of the home screen, the hourly and the daily one in turn: ready to be opened, or how long it
// takes until there is one.
class PanelMenuHomeTimedGacha : public engine::UIView {
public:
    void EnableGacha();
    HANDLER(OnButton_ClaimGacha);

protected:
    static constexpr float TIME_CYCLE = 5, TIME_SCALE = 0.75f;
    WIDGET(UIWidget, widgetGacha);
    WIDGET(UISprite, spriteGacha);
    WIDGET(UISprite, spriteMark);
    WIDGET(UILabel, labelName);
    WIDGET(SceneObject, objCollect);
    WIDGET(SceneObject, objTimer);
    WIDGET(UILabel, labelTimer);

private:
    GachaType Shown() const { return stateDaily ? GachaType::DAILY : GachaType::HOURLY; }
    void UpdateGachaObjects();
    Routine DelayedUpdateBothGacha();
    bool stateDaily = true;
};
