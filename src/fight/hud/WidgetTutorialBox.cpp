#include "fight/hud/WidgetTutorialBox.h"

#include "fight/events/TutorialEvents.h"

LAYOUT_CLASS(WidgetTutorialBox);

void WidgetTutorialBox::Reset() {
    m_ISWidgetTurorialEnable = true;
    TweenScale::Begin(&widgetTutorial->Object(), 0, 0);
    if (m_tickSprite) TweenAlpha::Begin(&m_tickSprite->Object(), 0, 0);
}

void WidgetTutorialBox::SetTutorialText(const std::string& str, bool isTween, bool isEnableWidegitTutorial,
                                        float time) {
    m_ISWidgetTurorialEnable = isEnableWidegitTutorial;
    m_tutorialString = str;
    RestartRoutine("ShowText", ShowText(time, isTween));
}

Routine WidgetTutorialBox::ShowText(float time, bool isTween) {
    if (time > 0 && m_ISWidgetTurorialEnable) co_await Seconds(time);
    if (time >= 0 && isTween) co_await TweenTickSprite();
    m_tutorialLabel->SetText(m_tutorialString);
    if (time < 0) TweenWidgetScale();
}

void WidgetTutorialBox::TweenWidgetScale() {
    SceneObject* box = &widgetTutorial->Object();
    if (m_ISWidgetTurorialEnable) {
        TweenScale::Begin(box, 0, 0);
        TweenScale::Begin(box, TickerTime + 0.2f, 1);
    } else {
        TweenScale::Begin(box, 0.05f, 0);
    }
    if (m_tickSprite) TweenAlpha::Begin(&m_tickSprite->Object(), 0, 0);
}

Routine WidgetTutorialBox::TweenTickSprite() {
    if (m_tickSprite) {
        SceneObject* tick = &m_tickSprite->Object();
        TweenScale::Begin(tick, 0, 10);
        TweenScale::Begin(tick, TickerTime, 1)->With(Ease::Bounce);
        TweenAlpha::Begin(tick, TickerTime / 4, 1)->With(Ease::Linear);
        co_await Seconds(TickerTime);
    }
    if (m_ISWidgetTurorialEnable) co_await Seconds(2 * TickerTime);
    TweenWidgetScale();
    TutorialEvents::OnTutorialControlState(TutorialEvents::TutorialControlState());
}

void WidgetTutorialBox::WidgetTweenPosition(glm::vec3 pos) {
    TweenPosition::Begin(&widgetTutorial->Object(), TickerTime, pos);
}
