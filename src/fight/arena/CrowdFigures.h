#pragma once
#include <vector>

#include "engine/base/Ptr.h"

namespace engine {
class Mesh;
}

// The kinds of people in a crowd, each of them watching and cheering. They look towards +z and are 1.75 metres tall.
// The colour of a drawn person is that of the clothes, and its glow is the colour of the skin (see Mesh::SetPart).
struct CrowdFigures {
    struct Figure {
        Ptr<engine::Mesh> calm, cheering;
        bool films = false;  // holds up a phone with a bright screen
    };
    std::vector<Figure> figures;
    Ptr<engine::Mesh> screen;  // of the phone

    static const CrowdFigures& Get();
};
