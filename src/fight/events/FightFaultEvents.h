#pragma once
#include <string>

#include "engine/base/Event.h"

class AnimationController;

// Raised when the content lacks something that a robot needs, such as a clip. The fight goes on without it.
struct FightFaultEvents {
    static inline Event<const std::string& /*what*/, const AnimationController* /*its robot, or null*/> OnFault;
};
