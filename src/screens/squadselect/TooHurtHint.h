#pragma once
#include <string>

#include "engine/base/Ptr.h"

namespace engine {
class SceneObject;
}
class CharacterDetails;

// The team that the game proposes leaves out a strong robot if it is badly damaged. This hint tells the player so, but
// not twice in a row about the same robot. It points at the button for repairs or at the team.
struct TooHurtHint {
    static TooHurtHint& OnMaps();
    void Tell(engine::SceneObject& buttonHeal, const Ptr<CharacterDetails>& robot);  // null: no robot is left out
    void MayRepeat();  // allows the same hint again, unless it was shown a moment ago

private:
    std::string told_;  // name of the robot in the last hint
    double toldAt_ = 0;
};
