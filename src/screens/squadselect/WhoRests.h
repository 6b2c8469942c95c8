#pragma once
#include <vector>

#include "engine/base/Ptr.h"

namespace engine {
class SceneObject;
}
class CharacterDetails;

// A strong robot that is badly hurt makes room in the team that the game proposes. The player hears it once, beside
// what helps.
struct WhoRests {
    static void Tell(engine::SceneObject& buttonHeal, const Ptr<CharacterDetails>& robot,
                     const std::vector<Ptr<CharacterDetails>>& team);  // no robot: nobody rests
};
