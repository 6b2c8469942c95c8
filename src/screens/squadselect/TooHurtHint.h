#pragma once
#include <string>

#include "engine/base/Ptr.h"

namespace engine {
class SceneObject;
}
class CharacterDetails;

// Tells the player that the proposed team leaves out a robot because of its damage, but not twice in a row about the
// same robot.
struct TooHurtHint {
    static TooHurtHint& OnMaps();
    void Tell(engine::SceneObject& buttonHeal, const Ptr<CharacterDetails>& robot);  // null: no robot is left out
    void MayRepeat();  // allows the same hint again, unless it was shown in the last 20 seconds

private:
    std::string told_;  // name of the robot in the latest hint
    double toldAt_ = 0;
};
