#pragma once
#include "engine/scene/Component.h"
#include "fight/fighter/InputBuffer.h"

class ActionButton;
class AnimationController;
class UserMovementController;

// Turns the player's controls into states of the player's robot. The panel of the controls assigns them.
class UserInputController : public Component {
public:
    static constexpr float KeptSeconds = 8.5f / 60;  // a press that comes too early still counts

    void ProcessInput();
    void ProcessInputForBuffer();
    void CheckForBufferedState();  // what is pressed while the robot is busy may follow as soon as it is ready
    static InputControl ConvertJoystickState(ANALOG_STATE state);
    static CharacterState CheckBasicCombo(InputControl actionKey, InputControl supportKey);
    void ClearInputBuffer() { inputBuffer.ClearInputBuffer(), keptFor_ = 0; }

    void Update() override;

    Ref<UserMovementController> Analog;
    Ref<ActionButton> leftPunch, rightPunch, turbo, block, special;
    float specialKeptSeconds = KeptSeconds;
    Ref<AnimationController> playerAnimController;
    InputBuffer inputBuffer;

private:
    bool IsInputRefused() const;
    bool IsSpecialPressed() const;
    bool AskForSpecial();
    CharacterState Movement() const;
    CharacterState BlockState() const;
    CharacterState Punch(InputControl action, CharacterState otherwise);
    CharacterState AskedPunch();
    CharacterState AskedAction();  // a punch or a dash

    CharacterState kept_{};  // the last press of a busy robot's player
    bool isSpecialKept_ = false;
    float keptFor_ = 0;
};
