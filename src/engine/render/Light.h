#pragma once
#include <glm/vec3.hpp>

#include "engine/base/Color.h"
#include "engine/scene/Component.h"

namespace engine {

// A lamp at its object's place. A sun and a spot shine along the object's forward axis (+z).
class Light : public Component {
public:
    enum class Kind { Sun, Spot, Point };

    explicit Light(Kind k = Kind::Point, const Color& c = Color::White, float i = 1);
    ~Light() override;
    static const std::vector<Light*>& All();
    static glm::vec3 AllAt(glm::vec3 place);  // their light together there, on what looks their way

    Kind kind;
    Color color;
    float intensity;
    float range = 10;      // where its light has ended
    float angle = 40;      // of a spot's whole cone, in degrees
    bool shadows = false;  // the first sun or spot that wants them has them
};

}  // namespace engine

using engine::Light;
