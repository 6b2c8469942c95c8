#pragma once
#include <vector>

#include "engine/base/Ptr.h"

namespace engine {
class Mesh;
}

// They look towards +z and are 1.75 metres tall. Colour and glow of a drawn person are those of clothes and skin.
struct CrowdFigures {
    struct Figure {
        Ptr<engine::Mesh> calm, cheering;
        bool films = false;
    };
    std::vector<Figure> figures;
    Ptr<engine::Mesh> screen;  // of the phone

    static const CrowdFigures& Get();
};
