#include "engine/render/View.h"

namespace engine {

glm::vec4 View::Behind(glm::vec2 corner) const {
    constexpr float metres = 13;
    glm::mat4 toWorld = glm::inverse(viewProjection);
    auto way = [&](glm::vec2 at) {
        glm::vec4 end = toWorld * glm::vec4(at, 1, 1);
        return glm::vec3(end) / end.w - eye;
    };
    return {eye + way(corner) * (metres / glm::length(way({0, 0}))), 1};
}

}  // namespace engine
