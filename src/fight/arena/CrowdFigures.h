#pragma once
#include <vector>

#include "engine/base/Ptr.h"

namespace engine {
class Mesh;
}

// People, about 1.75 metres tall, who look towards +z. A person's tint colours the clothes, the glow the skin.
struct CrowdFigures {
    struct Figure {
        Ptr<engine::Mesh> calm, cheering;
        bool films = false;
    };
    std::vector<Figure> figures;
    Ptr<engine::Mesh> screen;  // of the phone with which some people film

    static const CrowdFigures& Get();
};
