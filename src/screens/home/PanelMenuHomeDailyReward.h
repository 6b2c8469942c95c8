#pragma once
#include "engine/widgets/Widgets.h"

class QV_DailyRewardManager;

// The next reward for coming back, on the home screen: ready, or how long it takes.
class PanelMenuHomeDailyReward : public engine::UIView {
public:
    void EnableRewards();
    HANDLER(OnButton_DailyRewards);

private:
    static constexpr float TIME_CYCLE = 5, TIME_FADE = 0.03f;  // at once: no card is seen half
    WIDGET(UIWidget, widgetReward);
    WIDGET(UISprite, spriteItem);
    WIDGET(UISprite, spriteMark);  // of a case
    WIDGET(UITexture, textureCharacter);
    WIDGET(UIGrid, gridStars);  // of a robot
    WIDGETS(UISprite, spriteStars);
    WIDGET(SceneObject, objCollect);
    WIDGET(SceneObject, objTimer);
    WIDGET(UILabel, labelTimer);

    void UpdateReward(const QV_DailyRewardManager& calendar);
    Routine DelayedUpdateBothDailyRewards();
};
