#pragma once
#include <vector>

#include "engine/base/Ptr.h"

namespace engine {
class Mesh;
}

// The people who can be in a crowd, each as he watches and as he cheers. They look towards +z and are 1.75 metres tall.
// Their clothes take an item's own colour, their skin that of its glow (see Mesh::SetPart).
struct CrowdFigures {
    struct Figure {
        Ptr<engine::Mesh> calm, cheering;
        bool films = false;  // holds up a telephone, and its screen shines
    };
    std::vector<Figure> figures;
    Ptr<engine::Mesh> screen;  // of that telephone

    static const CrowdFigures& Get();
};
