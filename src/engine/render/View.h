#pragma once
#include <glm/glm.hpp>

namespace engine {

struct View {
    glm::mat4 viewProjection{1};
    glm::vec3 eye{0, 0, 0};
    glm::ivec2 size{1, 1};
    float floorCut = -1000;  // draws nothing below this height
    bool mirrored = false;
    // Low quality level, for machines without a graphics card: simpler surfaces, no shadows.
    bool isPlain = false;
    int lamps = 4;                             // maximum number of lamps at the Low quality level
    unsigned backdrop = 0;                     // a texture to show behind everything, instead of the sky
    unsigned ground = 0;                       // the backdrop before it was blurred, for the material property _Seen
    glm::mat4 backdropFrom{1}, groundFrom{1};  // the cameras that `backdrop` and `ground` were drawn for
    // The point at this corner of the picture (from -1 to 1), on a plane some metres in front of the camera.
    glm::vec4 Behind(glm::vec2 corner) const;
};

}  // namespace engine
