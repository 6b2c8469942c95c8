#pragma once
#include <array>
#include <vector>

#include "engine/base/Ptr.h"

namespace engine {
class Material;
class Mesh;
}  // namespace engine

// CrowdFigures as pictures, for low quality. A card's tint colours the clothes, its glow the skin.
struct CrowdCards {
    struct Person {
        Ptr<engine::Mesh> calm, cheering;
    };
    std::vector<Person> people;  // in the same order as in CrowdFigures
    // The same paint for near, middle and far rows. Near rows are drawn first, because they hide much of the others.
    std::array<Ptr<engine::Material>, 3> paints;

    static const CrowdCards& Get();
};
