#include "fight/fighter/ActionButton.h"

#include "engine/widgets/UIButton.h"

void ActionButton::SetControlIsEnabled(bool enabled) {
    bIsControlEnabled = enabled;
    if (m_button) m_button->SetEnabled(enabled);
    if (m_buttonScale) m_buttonScale->SetEnabled(enabled);
}

bool ActionButton::IsUsable() const { return bIsControlEnabled && Object().IsActiveInScene(); }

void ActionButton::OnButtonPress() {
    bPressed = bDown = true;
    RestartRoutine("ClearPress", ClearPress());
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
    if (!IsUsable()) bPressed = false;
    return bPressed;
}
bool ActionButton::GetDown() {
    if (!IsUsable()) return bDown = false;
    return bDown || isKeyHeld_;
}
