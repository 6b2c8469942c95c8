#pragma once
#include "engine/widgets/Widgets.h"

// The text box of the guided fights: ticks off what was done, then comes back with the next task.
class WidgetTutorialBox : public engine::UIView {
public:
    void Reset();
    // time above 0: after so many seconds; below 0: at once, without the tick.
    void SetTutorialText(const std::string& str, bool isTween, bool isEnableWidegitTutorial, float time);
    void WidgetTweenPosition(glm::vec3 pos);
    VALUE(float, TickerTime, 0.3f);

private:
    WIDGET(UIWidget, widgetTutorial);
    WIDGET(UILabel, m_tutorialLabel);
    WIDGET(UISprite, m_tickSprite, Optional);

    Routine ShowText(float time, bool isTween);
    Routine TweenTickSprite();
    void TweenWidgetScale();
    bool m_ISWidgetTurorialEnable = true;
    std::string m_tutorialString;
};
