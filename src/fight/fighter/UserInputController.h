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

    bool isGuardPending_ = false;  // the guard was pressed while the robot was busy, and is still held
    float specialAskedFor_ = 0;    // seconds until a press for a special move expires
    bool wasForestalled_ = false;
};
