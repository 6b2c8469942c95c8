#pragma once
#include <glm/vec2.hpp>

namespace engine {

struct UIRect {
    float left = 0, bottom = 0, right = 0, top = 0;
    float Width() const { return right - left; }
    float Height() const { return top - bottom; }
    glm::vec2 Center() const { return {(left + right) / 2, (bottom + top) / 2}; }
    bool Contains(glm::vec2 p) const { return p.x >= left && p.x <= right && p.y >= bottom && p.y <= top; }
    bool IsEmpty() const { return right <= left || top <= bottom; }
    UIRect Cut(const UIRect& other) const;
    UIRect Join(const UIRect& other) const;  // ignores an empty rectangle
};

}  // namespace engine

using engine::UIRect;
