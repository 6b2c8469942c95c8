#pragma once
#include <string>

#include "engine/base/Ptr.h"

namespace engine {
class SceneObject;
}
class CharacterDetails;

// A strong robot that is badly hurt makes room in the team that the game proposes. The player hears it once on each
// page, beside what helps; of a map's team on the map or on the page before the fight.
struct WhoRests {
    static WhoRests& OnMaps();
    void Tell(engine::SceneObject& buttonHeal, const Ptr<CharacterDetails>& robot);  // no robot: nobody rests
    void MayRepeat();  // once more, unless he has just come from where he was told

private:
    std::string told_;  // the last one, by name
    double toldAt_ = 0;
};
