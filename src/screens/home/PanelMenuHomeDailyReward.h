#pragma once
#include "engine/widgets/Widgets.h"

class QV_DailyRewardManager;

// The next daily reward, on the home screen: it can be claimed, or shows the time until then.
class PanelMenuHomeDailyReward : public engine::UIView {
public:
    void EnableRewards();
    HANDLER(OnButton_DailyRewards);

private:
    static constexpr float TIME_CYCLE = 5, TIME_FADE = 0.03f;  // almost no fade, so that no card is half visible
    WIDGET(UIWidget, widgetReward);
    WIDGET(UISprite, spriteItem);
    WIDGET(UISprite, spriteMark);
    WIDGET(UITexture, textureCharacter);
    WIDGET(UIGrid, gridStars);
    WIDGETS(UISprite, spriteStars);
    WIDGET(SceneObject, objCollect);
    WIDGET(SceneObject, objTimer);
    WIDGET(UILabel, labelTimer);

    void UpdateReward(const QV_DailyRewardManager& calendar);
    Routine DelayedUpdateBothDailyRewards();
};
