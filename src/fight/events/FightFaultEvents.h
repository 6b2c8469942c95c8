#pragma once
#include <string>

#include "engine/base/Event.h"

class AnimationController;

// The fight's data lack something that a robot needs, and the fight goes on without. The log says it, too.
struct FightFaultEvents {
    static inline Event<const std::string& /*what*/, const AnimationController* /*null: nobody's*/> OnFault;
};
