#pragma once
#include <cstdint>
#include <functional>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <span>
#include <vector>

#include "engine/base/Ptr.h"

namespace engine {

// A solid made of triangles. It goes to the graphics chip when it is first drawn. Sizes are whole sizes, not halves;
// the centre is the origin and y the long axis, unless said otherwise.
class Mesh {
public:
    struct Vertex {
        glm::vec3 place, normal;
        glm::vec2 uv{0, 0};
    };

    Mesh() = default;
    Mesh(std::vector<Vertex> vertices, std::vector<std::uint32_t> indices);
    Mesh(const Mesh&) = delete;
    ~Mesh();

    static Ptr<Mesh> Box(glm::vec3 size);
    // Without steps its edges are cut off, and lit as if they were round.
    static Ptr<Mesh> RoundedBox(glm::vec3 size, float radius, int steps = 3);
    static Ptr<Mesh> Sphere(float diameter, int steps = 20);
    static Ptr<Mesh> Capsule(float diameter, float length, int steps = 16);  // whole length, with the round ends
    static Ptr<Mesh> Cylinder(float diameter, float length, float bevel = 0, int steps = 20, int bevelSteps = 2);
    static Ptr<Mesh> Torus(float diameter, float thickness, int steps = 24, int around = 12);
    static Ptr<Mesh> Plane(glm::vec2 size, int cells = 1);  // lies flat and looks up
    static Ptr<Mesh> Quad(glm::vec2 size);                  // stands and looks towards +z
    // Turns a line of (distance from the axis, height) around the y axis.
    static Ptr<Mesh> Lathe(std::span<const glm::vec2> profile, int steps = 24, bool smooth = true);
    // A flat outline, anticlockwise, given a depth along z, with bevelled edges.
    static Ptr<Mesh> Extrude(std::span<const glm::vec2> outline, float depth, float bevel = 0);

    // Before the first drawing: joins another solid to it, or moves every point; the surface's light follows.
    void Add(const Mesh& other, const glm::mat4& at);
    void Reshape(const std::function<glm::vec3(glm::vec3)>& move);
    // Its colour, where several parts are joined: 0 the item's own, 1 that of its glow, which then must not glow; 2 and
    // 3 dark shades of both.
    void SetPart(int part);
    // Of what bears no picture and no parts: the share of light that comes to each corner, for plain pictures; and
    // whether it is whole, not made of sheets.
    void SetShade(const std::function<float(const Vertex&)>& shade, bool isWhole);
    const std::vector<Vertex>& Vertices() const { return vertices_; }
    const std::vector<std::uint32_t>& Indices() const { return indices_; }
    glm::vec3 Low() const { return low_; }
    glm::vec3 High() const { return high_; }

private:
    friend struct MeshUpload;
    void Measure();
    std::vector<Vertex> vertices_;
    std::vector<std::uint32_t> indices_;
    glm::vec3 low_{0, 0, 0}, high_{0, 0, 0};
    mutable unsigned buffers_[2] = {0, 0};
    mutable unsigned epoch_ = 0;  // the window for which the buffers hold
};

}  // namespace engine

using engine::Mesh;
