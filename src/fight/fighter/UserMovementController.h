#pragma once
#include "engine/scene/Component.h"
#include "fight/FightTypes.h"

// What steers the player's robot: the joystick or the keys.
class UserMovementController : public Component {
public:
    virtual ANALOG_STATE GetAnalogState() = 0;
    virtual bool GetDown() = 0;  // a direction is held
    virtual void UpdateCustom() = 0;
    virtual bool StateChange() = 0;
    virtual bool GetDoubleTap() = 0;
    virtual ANALOG_STATE GetDoubleTapState() = 0;
};
