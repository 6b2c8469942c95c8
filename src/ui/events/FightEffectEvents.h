#pragma once
#include "engine/base/Event.h"

class AnimationController;
enum class eVfxNames : int;
enum class SparkingPartReactant : int;

// A visual effect that an animation clip asks for.
struct FightEffect {
    eVfxNames name{};
    SparkingPartReactant part{};
    AnimationController* robot = nullptr;  // the robot that `part` belongs to
    float closeness = 1;                   // position between the camera (0) and the part (1)
    bool isTurnedWithRobot = true;
    bool isSticky = false;  // the effect moves with the part
    bool isUnique = false;
};

// What a fight wants to show.
struct FightEffectEvents {
    static inline Event<const FightEffect&> OnPlayVFX;
    static inline Event<const std::string&, float /*seconds*/> OnSetBigScreenTextEvent;
    static inline Event<> OnBigScreenShatterEvent;
    static inline Event<AnimationController* /*loser*/, float /*real seconds for which it is shown*/> OnLastBlow;
};
