#pragma once
#include <array>
#include <vector>

#include "engine/base/Ptr.h"

namespace engine {
class Material;
class Mesh;
}  // namespace engine

// The same people as pictures, each on a card that faces the eye: without a graphics chip that is a fraction of the
// work, and there is room for all of them. An item's own colour is that of the clothes, its glow that of the skin.
struct CrowdCards {
    struct Person {
        Ptr<engine::Mesh> calm, cheering;
    };
    std::vector<Person> people;  // as in CrowdFigures
    // Alike, for near and far rows: near ones are drawn first, and hide much.
    std::array<Ptr<engine::Material>, 3> paints;

    static const CrowdCards& Get();
};
