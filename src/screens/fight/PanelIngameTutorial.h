#pragma once
#include "engine/widgets/Widgets.h"
#include "fight/FightTypes.h"
#include "fight/events/PanelIngameTutorialEvents.h"
#include "ui/PanelBase.h"

class ActionButton;

class WidgetTutorialBox : public engine::UIView {
public:
    void Reset();
    // The text changes after `time` seconds. With `isTween`, a check mark appears first. If `time` is below 0, the text
    // changes at once, without the check mark.
    void SetTutorialText(const std::string& str, bool isTween, bool isEnableWidegitTutorial, float time);
    void ShowTick();
    void WidgetTweenPosition(glm::vec3 pos);
    VALUE(float, TickerTime, 0.3f);

private:
    WIDGET(UIWidget, widgetTutorial);
    WIDGET(UILabel, m_tutorialLabel);
    WIDGET(UISprite, m_tickSprite, Optional);

    Routine ShowText(float time, bool isTween);
    Routine TweenTickSprite();
    void TweenWidgetScale();
    bool m_ISWidgetTurorialEnable = true, isTicked = false;
    std::string m_tutorialString;
};

// Guides a new player through the first fights.
class PanelIngameTutorial : public PanelBase, public PanelIngameTutorialEvents {
public:
    void Update() override;

private:
    WIDGET(UISprite, spriteBackground);
    WIDGET(SceneObject, m_buttonObj);
    WIDGET(WidgetTutorialBox, widgetTutorial);
    WIDGET(WidgetTutorialBox, SpWidgetTutorial);
    WIDGET(SceneObject, animInput);
    HANDLER(OnButton);

    void InitializePanel() override;

    void OnTutorialEnable(bool enable, bool raised, bool instant);
    void OnSetTutorialText(const std::string& text, bool tween, bool box, float seconds);
    void OnSpText(const std::string& text, bool tween, bool box, float seconds);
    void MoveSpText(glm::vec3 place);
    void OnJoyStickTween(ANALOG_STATE direction, bool tween);
    void OnControlsObjs(Ref<SceneObject> root);
    void OnControlFtueSpBar(Ref<SceneObject> root);
    void OnControlsTween(eTutorialControlState state);
    void onJoySticEnable();
    void PerformSpecial(eTutorialControlState state);
    void OnCheckControlButton();
    void CheckBlockStep();
    void TweenPingPong(ActionButton* button, bool tween);
    void EnableButtons(bool light, bool heavy);
    void Done(eTutorialControlState state);
    // Lets the hand show a movement over the joystick: "Move_Down", "Move_Up", or to the right for any other name. An
    // empty name hides it.
    void PointHand(std::string_view movement);

    Ref<ActionButton> m_objLPButton, m_objHPButton, m_objBlockButton, m_objSPButton;
    Ref<SceneObject> m_ftue_bg1, m_ftue_bg3;
    float informedFor = 0;      // seconds for which the text about combos has been visible
    bool isBehindFilm = false;  // the text is hidden while a special move is shown
    bool goesOn = false;        // the player has pressed something while the text about combos was visible
};
