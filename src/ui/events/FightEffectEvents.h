#pragma once
#include "engine/base/Event.h"

class AnimationController;
enum class eVfxNames : int;
enum class SparkingPartReactant : int;

// An effect that a clip asks for.
struct FightEffect {
    eVfxNames name{};
    SparkingPartReactant part{};
    AnimationController* robot = nullptr;  // whose part it is
    float closeness = 1;                   // where it shows: this share of the way from the camera to the part
    bool isTurnedWithRobot = true;
    bool isSticky = false;  // follows the part
    bool isUnique = false;  // made for this one time
};

// What a fight wants to be seen. The effects' manager subscribes; a headless fight shows none.
struct FightEffectEvents {
    static inline Event<const FightEffect&> OnPlayVFX;
    static inline Event<const std::string&, float /*seconds*/> OnSetBigScreenTextEvent;
    static inline Event<> OnBigScreenShatterEvent;
    static inline Event<AnimationController* /*beaten*/, float /*real seconds that it is seen*/> OnLastBlow;
};
