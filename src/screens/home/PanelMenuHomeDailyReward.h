#pragma once
#include "engine/widgets/Widgets.h"

// The next reward for coming back, on the home screen: ready, or how long it takes.
class PanelMenuHomeDailyReward : public engine::UIView {
public:
    void EnableRewards();
    HANDLER(OnButton_DailyRewards);

protected:
    WIDGET(UISprite, spriteItem);
    WIDGET(SceneObject, objCollect);
    WIDGET(SceneObject, objTimer);
    WIDGET(UILabel, labelTimer);

private:
    Routine DelayedUpdateDailyRewards();
};
