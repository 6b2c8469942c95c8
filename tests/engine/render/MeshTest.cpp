#include "engine/render/Mesh.h"

#include <glm/glm.hpp>

#include "Test.h"

namespace {

// Returns the volume inside the triangles. A triangle that is missing or faces inwards reduces it.
float Volume(const Mesh& mesh) {
    float volume = 0;
    auto at = [&](std::size_t i) { return mesh.Vertices()[mesh.Indices()[i]].place; };
    for (std::size_t i = 0; i < mesh.Indices().size(); i += 3)
        volume += glm::dot(at(i), glm::cross(at(i + 1), at(i + 2))) / 6;
    return volume;
}

}  // namespace

TEST(Mesh, ShapesHaveNoHolesHoweverFinelyTheirEdgesAreRounded) {
    for (int steps : {0, 1, 2, 5}) {
        EXPECT_NEAR(Volume(*Mesh::RoundedBox({2, 3, 4}, 0.1f, steps)), 23.92f, 0.1f) << steps;
        if (steps == 0) continue;
        EXPECT_NEAR(Volume(*Mesh::Cylinder(2, 3, 0.1f, 64, steps)), 9.38f, 0.05f) << steps;
    }
    EXPECT_FLOAT_EQ(Volume(*Mesh::Box({2, 3, 4})), 24);
}
