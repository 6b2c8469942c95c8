#pragma once
#include <map>

#include "engine/render/Solids.h"

namespace engine {

// Draws all particles of the scene in two calls: dust first, then light. `noise` is a cube, for plain pictures a sheet.
class Sparks {
public:
    int Draw(const View& view, glm::vec3 right, glm::vec3 up, unsigned noise);

private:
    struct Point {
        glm::vec4 place, color, look;
        glm::vec3 streak;
    };
    void Gather(bool light, glm::vec3 eye);
    std::vector<Point> points_;
    void Use(const View& view, glm::vec3 right, glm::vec3 up, int shape);
    void DrawPoints(std::size_t first, std::size_t count);
    std::map<int, unsigned> programs_;  // by shape for plain pictures, one for all others
    unsigned array_ = 0, buffer_ = 0, epoch_ = 0;
};

}  // namespace engine
