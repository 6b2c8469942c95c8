#pragma once
#include <map>

#include "engine/render/Solids.h"

namespace engine {

// Draws all particles. `noise` is a 3D texture, at the Low quality level a flat one.
class Sparks {
public:
    int Draw(const View& view, glm::vec3 right, glm::vec3 up, unsigned noise, float exposure);

private:
    struct Point {
        glm::vec4 place, color, look;
        glm::vec3 streak;
    };
    void Gather(bool light, glm::vec3 eye);
    std::vector<Point> points_;
    void Use(const View& view, glm::vec3 right, glm::vec3 up, float exposure, int shape);
    void DrawPoints(std::size_t first, std::size_t count);
    std::map<int, unsigned> programs_;  // one for each shape at the Low quality level, otherwise a single one
    unsigned array_ = 0, buffer_ = 0, epoch_ = 0;
};

}  // namespace engine
