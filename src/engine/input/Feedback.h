#pragma once
#include "engine/base/Enum.h"
#include "engine/base/Event.h"

namespace engine {

// What the player feels in his hands, where the game pad can shake.
class Feedback {
public:
    MEMBER_ENUM(Type, SelectionChange, ImpactLight, ImpactMedium, ImpactHeavy, Success, Warning, Failure, None)

    static void Trigger(Type type);
    static Event<float /*strength, 0 to 1*/, float /*seconds*/> OnPulse;  // the window hands it to the pads
};

}  // namespace engine

using engine::Feedback;
