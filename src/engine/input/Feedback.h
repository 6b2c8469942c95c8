#pragma once
#include "engine/base/Enum.h"
#include "engine/base/Event.h"

namespace engine {

// Makes the gamepad vibrate. Players can switch this off, and the shaking of the picture with it.
class Feedback {
public:
    MEMBER_ENUM(Type, SelectionChange, ImpactLight, ImpactMedium, ImpactHeavy, Success, Warning, Failure, None)

    static void Trigger(Type type);
    static bool IsOn();
    static void SetOn(bool on);
    static Event<float /*strength, 0 to 1*/, float /*seconds*/> OnPulse;
};

}  // namespace engine

using engine::Feedback;
