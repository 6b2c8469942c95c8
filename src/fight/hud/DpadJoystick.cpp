#include "fight/hud/DpadJoystick.h"

LAYOUT_CLASS(DpadJoystick);

void DpadJoystick::Bound() {
    for (std::size_t i = 0; i < std::min(NavigationButton.size(), isDown.size()); ++i) {
        NavigationButton[i]->sound.clear();
        NavigationButton[i]->Get<UICollider>()->OnPress.Add(this, [this, i](bool down) { isDown[i] = down; });
    }
}

ANALOG_STATE DpadJoystick::GetAnalogState() const {
    for (std::size_t i = isDown.size(); i > 0; --i)
        if (isDown[i - 1]) return ANALOG_STATE(i);
    return ANALOG_STATE::NULL_;
}
