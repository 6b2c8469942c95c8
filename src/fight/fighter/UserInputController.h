#pragma once
#include "engine/scene/Component.h"
#include "fight/fighter/InputBuffer.h"

class ActionButton;
class AnimationController;
class UserMovementController;

// Turns the player's presses into states of the robot. The panel with the buttons sets `Analog` and the buttons.
class UserInputController : public Component {
public:
    void ProcessInput();
    void ProcessInputForBuffer();
    void CheckForBufferedState();  // remembers the last press while the robot is busy
    static InputControl ConvertJoystickState(ANALOG_STATE state);
    static CharacterState CheckBasicCombo(InputControl actionKey, InputControl supportKey);
    // The robot can begin a special move before a press for it expires.
    bool TakesSpecial() const;
    void ClearInputBuffer() { inputBuffer.ClearInputBuffer(); }

    void Update() override;

    Ref<UserMovementController> Analog;
    Ref<ActionButton> leftPunch, rightPunch, turbo, block, special;
    Ref<AnimationController> playerAnimController;
    InputBuffer inputBuffer;

private:
    bool IsInputRefused() const;
    bool IsSpecialPressed() const;
    bool LeapsOutOfBlow();
    bool RefuseSpecial();
    bool AskForSpecial();
    void ForgetSpecial();
    bool FlowsIntoSpecial();
    CharacterState Movement() const;
    CharacterState BlockState() const;
    CharacterState Punch(InputControl action, CharacterState otherwise);
    CharacterState AskedPunch();
    CharacterState AskedAction();

    void KeepGuardPress();

    float guardHeldFor_ = 0;  // seconds for which a guard has been held that was pressed while the robot was busy
    // The guard was only tapped since the robot is open. It can't stop an attack then until the robot can act again, so
    // that tapping the button all the time doesn't help.
    bool hasTapped_ = false;
    float specialAskedFor_ = 0;  // seconds until a press for a special move expires
    bool wasForestalled_ = false;
};
