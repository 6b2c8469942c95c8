#pragma once
#include "fight/ring/RingTypes.h"
#include "screens/fight/SceneTaps.h"
#include "ui/PanelBase.h"

enum class ANALOG_STATE : int;

// The hands of a ring fight: gestures all over the screen, keys and a game pad. All of them end in a press of one of
// the robot's buttons, or in a tap or swipe of the game that is on.
class PanelGameInput : public PanelBase {
public:
    void Update() override;
    static bool HoldsAnything();  // a key of the fight, or a finger

private:
    WIDGET(UIWidget, colliderInput);
    WIDGETS(SceneObject, objKeys, Optional);  // what the keys do, on a desktop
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

    double heldSince_ = -1;  // a press that becomes a charge
    bool wasHeld_ = false;   // a frame ago
    glm::vec2 swiped_{0, 0};
    bool hasSwiped_ = false;
    static constexpr int None = -1;
    int guards_ = None;  // the finger that holds the guard; another one may strike meanwhile
    ANALOG_STATE stick_{};
    SceneTaps taps_;            // of the key that plays a card
    SceneTaps arrows_;          // of those that follow a hold's arrows, or save health in a film
    SceneTaps hammered_{0.25};  // in a film: what follows at once is no tap for a pin
};
