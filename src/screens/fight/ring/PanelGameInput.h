#pragma once
#include "fight/ring/RingTypes.h"
#include "screens/fight/SceneTaps.h"
#include "screens/fight/SteadyTaps.h"
#include "ui/PanelBase.h"

enum class ANALOG_STATE : int;

// The controls of a ring fight: gestures anywhere on the screen, keys, and a gamepad.
class PanelGameInput : public PanelBase {
public:
    void Update() override;
    static bool HoldsAnything();  // whether a key of the fight or a finger is held down

private:
    WIDGET(UIWidget, colliderInput);
    WIDGETS(SceneObject, objKeys, Optional);
    WIDGET(UIWidget, widgetBlows);
    WIDGET(UIWidget, spriteLeap);
    WIDGET(UIWidget, spriteGuard);

    void InitializePanel() override;
    void DestroyPanel() override;

    void OnKey(int key, bool down);
    bool PlaysGame(int key, bool down);
    void OnTouch(bool down);
    void OnSwipe(glm::vec2 way);
    void OnStick();
    void PressHeavy(bool down);
    bool IsHeld() const;
    void Steer(ANALOG_STATE direction, bool down);

    double heldSince_ = -1;  // time of a press that becomes a charge if it is held; -1: none
    bool wasHeld_ = false;
    glm::vec2 swiped_{0, 0};
    bool hasSwiped_ = false;
    static constexpr int None = -1;
    int guards_ = None;  // the finger that holds the guard; another finger can attack meanwhile
    ANALOG_STATE stick_{};
    SteadyTaps steadyTaps_;
    SceneTaps taps_;            // filters out late taps on the key that plays the best card
    SceneTaps arrows_;          // filters out late presses of the direction keys
    SceneTaps hammered_{0.25};  // filters out taps right after a special move
};
