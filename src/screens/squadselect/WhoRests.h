#pragma once
#include <string>

#include "engine/base/Ptr.h"

namespace engine {
class SceneObject;
}
class CharacterDetails;

// A strong robot that is badly hurt makes room in the team that the game proposes. The player hears it once on each
// page, beside what helps.
struct WhoRests {
    std::string told;                                                                // the last one, by name
    void Tell(engine::SceneObject& buttonHeal, const Ptr<CharacterDetails>& robot);  // no robot: nobody rests
};
