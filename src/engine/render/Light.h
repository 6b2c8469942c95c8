#pragma once
#include <glm/vec3.hpp>

#include "engine/base/Color.h"
#include "engine/scene/Component.h"

namespace engine {

// Suns and spots shine along the object's forward axis (+z).
class Light : public Component {
public:
    enum class Kind { Sun, Spot, Point };

    explicit Light(Kind k = Kind::Point, const Color& c = Color::White, float i = 1);
    ~Light() override;
    static const std::vector<Light*>& All();
    static glm::vec3 AllAt(glm::vec3 place);  // total light at this place from all lamps that the main camera sees

    Kind kind;
    Color color;
    float intensity;
    float range = 10;  // distance at which the light ends, except for suns
    float angle = 40;  // full angle of a spot's cone, in degrees
    // Only one lamp casts shadows, preferably one with this flag.
    bool shadows = false;
};

}  // namespace engine

using engine::Light;
