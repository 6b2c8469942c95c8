#pragma once
#include <array>

#include "engine/widgets/Widgets.h"
#include "fight/FightTypes.h"

// Four buttons that steer: right, up, left and down.
class DpadJoystick : public engine::UIView {
public:
    ANALOG_STATE GetAnalogState() const;  // of several that are held, the last one in that order

protected:
    WIDGETS(UIButton, NavigationButton);
    void Bound() override;
    void Disabled() override { isDown = {}; }

private:
    std::array<bool, 4> isDown{};
};
