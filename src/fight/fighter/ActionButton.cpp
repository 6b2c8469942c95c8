#include "fight/fighter/ActionButton.h"

#include "engine/scene/Time.h"
#include "engine/widgets/UIButton.h"
#include "fight/fighter/InputBuffer.h"
#include "fight/match/GameStateMachine.h"

void ActionButton::SetControlIsEnabled(bool enabled) {
    bIsControlEnabled = enabled;
    if (m_button) m_button->SetEnabled(enabled);
}

bool ActionButton::IsUsable() const { return bIsControlEnabled && Object().IsActiveInScene(); }

void ActionButton::OnButtonPress() {
    if (GameStateMachine::State == ZELTGameState::GamePaused) return;
    bPressed = bDown = true;
    pressedAt_ = Time::Now();
}
void ActionButton::OnKey(bool down) {
    isKeyHeld_ = down;
    if (down) OnButtonPress();
    else OnButtionRelease();
}
Routine ActionButton::ClearPress() {
    co_await EndOfFrame();
    bPressed = false;
}

bool ActionButton::GetPress() {
    if (Time::Now() - pressedAt_ > InputBuffer::bufferClearTime) bPressed = false;
    if (!bPressed || !IsUsable()) return false;
    if (!IsRoutineRunning("ClearPress")) StartRoutine("ClearPress", ClearPress());
    return true;
}
bool ActionButton::GetDown() {
    if (!IsUsable()) return bDown = false;
    return bDown || isKeyHeld_;
}
