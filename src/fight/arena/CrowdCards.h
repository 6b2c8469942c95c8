#pragma once
#include <array>
#include <vector>

#include "engine/base/Ptr.h"

namespace engine {
class Material;
class Mesh;
}  // namespace engine

// The people of CrowdFigures as flat pictures (cards), which are drawn at low quality. A card's tint colours the
// clothes, its glow the skin.
struct CrowdCards {
    struct Person {
        Ptr<engine::Mesh> calm, cheering;
    };
    std::vector<Person> people;  // in the same order as in CrowdFigures
    // Three equal paints, for near, middle and far rows. With them, near rows can be drawn first, because they hide
    // much of the others.
    std::array<Ptr<engine::Material>, 3> paints;

    static const CrowdCards& Get();
};
