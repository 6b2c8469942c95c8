#pragma once
#include <array>
#include <vector>

#include "engine/base/Ptr.h"

namespace engine {
class Material;
class Mesh;
}  // namespace engine

// The people of CrowdFigures as pictures, each on a card that faces the camera. Without a graphics chip, this is much
// faster to draw. The colour of a drawn card is that of the clothes, and its glow is the colour of the skin.
struct CrowdCards {
    struct Person {
        Ptr<engine::Mesh> calm, cheering;
    };
    std::vector<Person> people;  // in the same order as in CrowdFigures
    // The same paint three times, for near, middle and far rows. Near rows are drawn first, because they hide much of
    // the others.
    std::array<Ptr<engine::Material>, 3> paints;

    static const CrowdCards& Get();
};
