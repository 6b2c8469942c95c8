#pragma once
#include "engine/scene/Component.h"
#include "fight/fighter/InputBuffer.h"

class ActionButton;
class AnimationController;
class UserMovementController;

// Turns the player's controls into states of the player's robot. The panel of the controls assigns them.
class UserInputController : public Component {
public:
    void ProcessInput();
    void ProcessInputForBuffer();
    void CheckForBufferedState();  // the last press of a busy robot's player follows as soon as it can
    static InputControl ConvertJoystickState(ANALOG_STATE state);
    static CharacterState CheckBasicCombo(InputControl actionKey, InputControl supportKey);
    bool TakesSpecial() const;  // a press isn't forgotten before the robot can follow it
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
    bool RefuseSpecial();  // and says why
    bool AskForSpecial();
    void ForgetSpecial();
    bool FlowsIntoSpecial();
    CharacterState Movement() const;
    CharacterState BlockState() const;
    CharacterState Punch(InputControl action, CharacterState otherwise);
    CharacterState AskedPunch();
    CharacterState AskedAction();  // a punch or a dash

    void KeepGuardPress();

    bool guardsNext_ = false;    // pressed while the robot was busy, and held since
    float specialAskedFor_ = 0;  // seconds for which it still counts
    bool wasForestalled_ = false;
};
