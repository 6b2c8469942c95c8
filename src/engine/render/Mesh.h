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

// A body made of triangles. The axis of round shapes is y.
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
    // With 0 steps the edges are cut off flat, but lit as if they were round.
    static Ptr<Mesh> RoundedBox(glm::vec3 size, float radius, int steps = 3);
    static Ptr<Mesh> Sphere(float diameter, int steps = 20);
    static Ptr<Mesh> Capsule(float diameter, float length, int steps = 16);  // full length, including the round ends
    static Ptr<Mesh> Cylinder(float diameter, float length, float bevel = 0, int steps = 20, int bevelSteps = 2);
    static Ptr<Mesh> Torus(float diameter, float thickness, int steps = 24, int around = 12);
    static Ptr<Mesh> Plane(glm::vec2 size, int cells = 1);  // lies flat and faces up
    static Ptr<Mesh> Quad(glm::vec2 size);                  // stands upright and faces +z
    // Rotates a profile around the y axis. Its points are (distance from the axis, height).
    static Ptr<Mesh> Lathe(std::span<const glm::vec2> profile, int steps = 24, bool smooth = true);
    // Gives a flat, anticlockwise outline a depth along z.
    static Ptr<Mesh> Extrude(std::span<const glm::vec2> outline, float depth, float bevel = 0);

    // Change a mesh only before it is first drawn. `Reshape` moves every vertex and adapts the normals.
    void Add(const Mesh& other, const glm::mat4& at);
    void Reshape(const std::function<glm::vec3(glm::vec3)>& move);
    // Says how this mesh is coloured when it is a part of a larger one: 0 takes the tint of the drawn item, 1 its glow
    // colour, 2 and 3 dark shades of these.
    void SetPart(int part);
    // `shade` says how much light reaches each vertex. With `isWhole`, the material's seams aren't shown.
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
    mutable unsigned epoch_ = 0;
};

}  // namespace engine

using engine::Mesh;
