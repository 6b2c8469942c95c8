#include "fight/hud/DpadJoystick.h"

#include "engine/widgets/UIButton.h"
#include "fight/FightTypes.h"

void NavigationButton::Created() {
    m_button = Get<UIButton>();
    auto* touch = Object().GetOrAdd<UICollider>();
    touch->OnPress.Add(this, [this](bool down) { down ? OnButtonPress() : OnButtionRelease(); });
    touch->OnDoubleClick.Add(this, &NavigationButton::OnDoubleClick);
}

void NavigationButton::OnButtonPress() {
    bPressed = bDown = true;
    RestartRoutine("ClearPress", ClearPress());
}
Routine NavigationButton::ClearPress() {
    co_await EndOfFrame();
    bPressed = false;
}
void NavigationButton::OnDoubleClick() {
    bDoubleTap = true;
    RestartRoutine("ClearDoubleTap", ClearDoubleTap());
}
Routine NavigationButton::ClearDoubleTap() {
    co_await EndOfFrame();
    bDoubleTap = false;
}

bool NavigationButton::GetPress() {
    if (!Object().IsActiveInScene()) bPressed = false;
    return bPressed;
}
bool NavigationButton::GetDown() {
    if (!Object().IsActiveInScene()) bPressed = bDown = false;
    return bDown;
}

void NavigationButton::CheckForKeyInput() {
    if (!bIsControlEnabled) return;
    if (Input::WasPressed(HotKey)) bPressed = bDown = true;
    else if (Input::IsHeld(HotKey)) bPressed = false, bDown = true;
    else if (Input::WasReleased(HotKey)) bPressed = bDown = false;
}

void NavigationButton::SetControlIsEnabled(bool enabled) {
    bIsControlEnabled = enabled;
    if (m_button) m_button->SetEnabled(enabled);
}

void DpadJoystick::Created() {
    for (NavigationButton* button : Object().GetAllInChildren<NavigationButton>(true))
        NavigationButtonList.push_back(button);
}

bool DpadJoystick::GetDown() {
    for (auto& button : NavigationButtonList)
        if (button->GetDown()) return true;
    return false;
}
void DpadJoystick::UpdateCustom() {
    if (!bIsControlEnabled) return;
    prevState = State;
    UpdateState();
}
void DpadJoystick::UpdateState() {
    State = ANALOG_STATE::NULL_;
    for (auto& button : NavigationButtonList)
        if (button->GetDown()) State = button->GetDirection();
}
ANALOG_STATE DpadJoystick::GetDoubleTapState() {
    for (auto& button : NavigationButtonList)
        if (button->ISDoubleTap()) return button->GetDirection();
    return ANALOG_STATE::NULL_;
}
