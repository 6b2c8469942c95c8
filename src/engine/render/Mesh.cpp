#include "engine/render/Mesh.h"

#include <glm/glm.hpp>

#include "engine/render/Gl.h"

namespace engine {
namespace {

constexpr float Pi = 3.14159265f;

// In right-handed coordinates, the corners of a triangle are anticlockwise when seen from outside.
struct Builder {
    std::vector<Mesh::Vertex> vertices;
    std::vector<std::uint32_t> indices;

    std::uint32_t Point(glm::vec3 place, glm::vec3 normal, glm::vec2 uv = {0, 0}) {
        vertices.push_back({place, normal, uv});
        return std::uint32_t(vertices.size() - 1);
    }
    void Face(std::uint32_t a, std::uint32_t b, std::uint32_t c) {
        glm::vec3 p = vertices[a].place, q = vertices[b].place, r = vertices[c].place;
        if (glm::length(glm::cross(q - p, r - p)) > 1e-9f) indices.insert(indices.end(), {a, b, c});
    }
    void Grid(std::uint32_t first, int columns, int rows, bool flip = false) {
        for (int y = 0; y + 1 < rows; ++y)
            for (int x = 0; x + 1 < columns; ++x) {
                std::uint32_t a = first + y * columns + x, b = a + 1, c = a + columns, d = c + 1;
                flip ? (Face(a, c, b), Face(b, c, d)) : (Face(a, b, c), Face(b, d, c));
            }
    }
    Ptr<Mesh> Finish() { return Make<Mesh>(std::move(vertices), std::move(indices)); }
};

}  // namespace

Mesh::Mesh(std::vector<Vertex> vertices, std::vector<std::uint32_t> indices)
    : vertices_(std::move(vertices)), indices_(std::move(indices)) {
    Measure();
}

Mesh::~Mesh() {
    for (unsigned buffer : buffers_) gl::DeleteLater(gl::Kind::Buffer, buffer, epoch_);
}

void Mesh::Measure() {
    low_ = high_ = vertices_.empty() ? glm::vec3(0) : vertices_[0].place;
    for (const Vertex& vertex : vertices_) low_ = glm::min(low_, vertex.place), high_ = glm::max(high_, vertex.place);
}

void Mesh::SetPart(int part) {
    // Real texture coordinates are never so low, so the shader recognises a part's number.
    for (Vertex& vertex : vertices_) vertex.uv = {-100 * float(part), 0};
}

void Mesh::SetShade(const std::function<float(const Vertex&)>& shade, bool isWhole) {
    for (Vertex& vertex : vertices_) vertex.uv = {shade(vertex), float(isWhole)};
}

void Mesh::Add(const Mesh& other, const glm::mat4& at) {
    auto first = std::uint32_t(vertices_.size());
    glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(at)));
    bool mirrored = glm::determinant(glm::mat3(at)) < 0;
    for (Vertex vertex : other.vertices_) {
        vertex.place = glm::vec3(at * glm::vec4(vertex.place, 1));
        vertex.normal = glm::normalize(turn * vertex.normal);
        vertices_.push_back(vertex);
    }
    for (std::size_t i = 0; i + 2 < other.indices_.size(); i += 3)
        for (int corner : {0, mirrored ? 2 : 1, mirrored ? 1 : 2})
            indices_.push_back(first + other.indices_[i + corner]);
    Measure();
}

void Mesh::Reshape(const std::function<glm::vec3(glm::vec3)>& move) {
    constexpr float step = 0.001f;
    for (Vertex& vertex : vertices_) {
        glm::vec3 from = vertex.place, to = move(from);
        glm::mat3 slope;
        for (int axis = 0; axis < 3; ++axis) {
            glm::vec3 beside = from;
            beside[axis] += step;
            slope[axis] = (move(beside) - to) / step;
        }
        if (std::abs(glm::determinant(slope)) > 1e-6f)
            vertex.normal = glm::normalize(glm::transpose(glm::inverse(slope)) * vertex.normal);
        vertex.place = to;
    }
    Measure();
}

Ptr<Mesh> Mesh::Box(glm::vec3 size) { return RoundedBox(size, 0, 0); }

namespace {

// Each corner has three vertices, one for each side.
Ptr<Mesh> CutBox(glm::vec3 half, float cut) {
    Builder build;
    auto face = [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
        auto& at = build.vertices;
        glm::vec3 out = glm::cross(at[b].place - at[a].place, at[c].place - at[a].place);
        bool isInside = glm::dot(out, at[a].normal + at[b].normal + at[c].normal) < 0;
        build.Face(a, isInside ? c : b, isInside ? b : c);
    };
    auto four = [&](std::uint32_t a, std::uint32_t b, std::uint32_t c, std::uint32_t d) {
        face(a, b, c), face(b, c, d);
    };
    for (int corner = 0; corner < 8; ++corner)
        for (int axis = 0; axis < 3; ++axis) {
            glm::vec3 side = glm::vec3(corner & 1, corner >> 1 & 1, corner >> 2) * 2.0f - 1.0f, out(0);
            out[axis] = side[axis];
            glm::vec3 place = side * (half - cut) + out * cut;
            build.Point(place, out,
                        {place[(axis + 1) % 3] / half[(axis + 1) % 3] * 0.5f + 0.5f,
                         place[(axis + 2) % 3] / half[(axis + 2) % 3] * 0.5f + 0.5f});
        }
    for (std::uint32_t axis = 0; axis < 3; ++axis) {
        std::uint32_t u = (axis + 1) % 3, v = (axis + 2) % 3, nextU = 3u << u, nextV = 3u << v;
        for (std::uint32_t first : {axis, axis + (3u << axis)})
            four(first, first + nextU, first + nextV, first + nextU + nextV);
        for (std::uint32_t edge : {0u, nextU, nextV, nextU + nextV})
            four(edge + u, edge + (3u << axis) + u, edge + v, edge + (3u << axis) + v);
    }
    for (std::uint32_t corner = 0; corner < 24; corner += 3) face(corner, corner + 1, corner + 2);
    return build.Finish();
}

}  // namespace

Ptr<Mesh> Mesh::RoundedBox(glm::vec3 size, float radius, int steps) {
    glm::vec3 half = size * 0.5f;
    radius = std::min({radius, half.x, half.y, half.z});
    if (radius <= 0) steps = 0;
    else if (steps == 0) return CutBox(half, radius);
    glm::vec3 core = half - radius;
    // Points along an edge: first the end of the core (-1 or 1), then how far the point is beyond it.
    std::vector<std::pair<float, float>> line;
    for (int i = 0; i <= steps; ++i) line.emplace_back(-1, std::tan((1 - float(i) / std::max(steps, 1)) * Pi / 4));
    for (int i = 0; i <= steps; ++i) line.emplace_back(1, std::tan(float(i) / std::max(steps, 1) * Pi / 4));
    if (steps == 0) line = {{-1, 0}, {1, 0}};
    Builder build;
    auto side = int(line.size());
    for (int axis = 0; axis < 3; ++axis)
        for (float sign : {-1.0f, 1.0f}) {
            int u = (axis + 1) % 3, v = (axis + 2) % 3;
            auto first = std::uint32_t(build.vertices.size());
            for (auto& [vEnd, vOut] : line)
                for (auto& [uEnd, uOut] : line) {
                    glm::vec3 inner, out;
                    inner[axis] = sign * core[axis], inner[u] = uEnd * core[u], inner[v] = vEnd * core[v];
                    out[axis] = sign, out[u] = uEnd * uOut, out[v] = vEnd * vOut;
                    out = glm::normalize(out);
                    glm::vec3 place = inner + out * radius;
                    build.Point(place, out, {place[u] / size[u] + 0.5f, place[v] / size[v] + 0.5f});
                }
            build.Grid(first, side, side, sign < 0);
        }
    return build.Finish();
}

Ptr<Mesh> Mesh::Lathe(std::span<const glm::vec2> profile, int steps, bool smooth) {
    Builder build;
    auto normal = [&](std::size_t i) {  // normal of the segment from point i to i + 1, outwards if it runs upwards
        glm::vec2 along = profile[i + 1] - profile[i];
        float length = glm::length(along);
        return length > 0 ? glm::vec2(along.y, -along.x) / length : glm::vec2(1, 0);
    };
    constexpr float gentle = 0.72f;  // bends of up to about 44 degrees are shaded as if they were round
    for (std::size_t i = 0; i + 1 < profile.size(); ++i) {
        glm::vec2 own = normal(i), low = own, high = own;
        if (smooth && i > 0 && glm::dot(own, normal(i - 1)) > gentle) low = glm::normalize(own + normal(i - 1));
        if (smooth && i + 2 < profile.size() && glm::dot(own, normal(i + 1)) > gentle)
            high = glm::normalize(own + normal(i + 1));
        auto first = std::uint32_t(build.vertices.size());
        for (int end = 0; end < 2; ++end)
            for (int step = 0; step <= steps; ++step) {
                float angle = 2 * Pi * step / steps, x = std::sin(angle), z = std::cos(angle);
                glm::vec2 at = profile[i + end], n = end ? high : low;
                build.Point({x * at.x, at.y, z * at.x}, {x * n.x, n.y, z * n.x},
                            {float(step) / steps, float(i + end) / (profile.size() - 1)});
            }
        build.Grid(first, steps + 1, 2);
    }
    return build.Finish();
}

Ptr<Mesh> Mesh::Sphere(float diameter, int steps) {
    std::vector<glm::vec2> profile;
    for (int i = 0; i <= steps / 2; ++i) {
        float angle = Pi * i / (steps / 2);
        profile.emplace_back(std::sin(angle) * diameter / 2, -std::cos(angle) * diameter / 2);
    }
    return Lathe(profile, steps);
}

Ptr<Mesh> Mesh::Capsule(float diameter, float length, int steps) {
    std::vector<glm::vec2> profile;
    float radius = diameter / 2, core = std::max(length / 2 - radius, 0.0f);
    int arc = std::max(steps / 4, 2);
    for (int end : {-1, 1})
        for (int i = 0; i <= arc; ++i) {
            float angle = Pi / 2 * i / arc - (end < 0 ? Pi / 2 : 0);
            profile.emplace_back(std::cos(angle) * radius, std::sin(angle) * radius + end * core);
        }
    return Lathe(profile, steps);
}

Ptr<Mesh> Mesh::Cylinder(float diameter, float length, float bevel, int steps, int bevelSteps) {
    float radius = diameter / 2, half = length / 2;
    bevel = std::min({bevel, radius, half});
    std::vector<glm::vec2> profile = {{0, -half}, {radius - bevel, -half}};
    if (bevel > 0) {
        for (float side : {-1.0f, 1.0f})
            for (int i = 0; i <= bevelSteps; ++i) {
                float angle = Pi / 2 * (side < 0 ? i - bevelSteps : i) / bevelSteps;
                profile.emplace_back(radius - bevel + std::cos(angle) * bevel,
                                     side * (half - bevel) + std::sin(angle) * bevel);
            }
    } else {
        profile.emplace_back(radius, half);
    }
    profile.emplace_back(0, half);
    return Lathe(profile, steps);
}

Ptr<Mesh> Mesh::Torus(float diameter, float thickness, int steps, int around) {
    std::vector<glm::vec2> profile;
    for (int i = 0; i <= around; ++i) {
        float angle = 2 * Pi * i / around;
        profile.emplace_back((diameter - thickness + std::cos(angle) * thickness) / 2, std::sin(angle) * thickness / 2);
    }
    return Lathe(profile, steps);
}

Ptr<Mesh> Mesh::Plane(glm::vec2 size, int cells) {
    Builder build;
    for (int z = 0; z <= cells; ++z)
        for (int x = 0; x <= cells; ++x) {
            glm::vec2 at(float(x) / cells, float(z) / cells);
            build.Point({(at.x - 0.5f) * size.x, 0, (at.y - 0.5f) * size.y}, {0, 1, 0}, at);
        }
    build.Grid(0, cells + 1, cells + 1, true);
    return build.Finish();
}

Ptr<Mesh> Mesh::Quad(glm::vec2 size) {
    Builder build;
    for (float y : {0.0f, 1.0f})
        for (float x : {0.0f, 1.0f}) build.Point({(0.5f - x) * size.x, (y - 0.5f) * size.y, 0}, {0, 0, 1}, {x, y});
    build.Grid(0, 2, 2, true);
    return build.Finish();
}

namespace {

float Turn(glm::vec2 a, glm::vec2 b, glm::vec2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

// Divides the outline into triangles by cutting off one corner after the other (ear clipping).
std::vector<std::uint32_t> Triangles(const std::vector<glm::vec2>& outline) {
    std::vector<std::uint32_t> rest, faces;
    for (std::uint32_t i = 0; i < outline.size(); ++i) rest.push_back(i);
    auto isEar = [&](std::size_t i) {
        std::uint32_t a = rest[(i + rest.size() - 1) % rest.size()], b = rest[i], c = rest[(i + 1) % rest.size()];
        if (Turn(outline[a], outline[b], outline[c]) <= 0) return false;
        for (std::uint32_t p : rest)
            if (p != a && p != b && p != c && Turn(outline[a], outline[b], outline[p]) >= 0 &&
                Turn(outline[b], outline[c], outline[p]) >= 0 && Turn(outline[c], outline[a], outline[p]) >= 0)
                return false;
        return true;
    };
    while (rest.size() >= 3) {
        std::size_t ear = 0;
        while (ear < rest.size() && !isEar(ear)) ++ear;
        if (ear == rest.size()) ear = 0;  // no corner fits, for example because the outline crosses itself
        faces.insert(faces.end(),
                     {rest[(ear + rest.size() - 1) % rest.size()], rest[ear], rest[(ear + 1) % rest.size()]});
        rest.erase(rest.begin() + std::ptrdiff_t(ear));
    }
    return faces;
}

std::vector<glm::vec2> Inset(std::span<const glm::vec2> outline, float width) {
    std::vector<glm::vec2> inner;
    for (std::size_t i = 0, count = outline.size(); i < count; ++i) {
        glm::vec2 before = glm::normalize(outline[i] - outline[(i + count - 1) % count]);
        glm::vec2 after = glm::normalize(outline[(i + 1) % count] - outline[i]);
        glm::vec2 in = glm::vec2(-before.y, before.x) + glm::vec2(-after.y, after.x);
        inner.push_back(outline[i] + in * (width / std::max(glm::dot(in, in) / 2, 0.3f)));
    }
    return inner;
}

}  // namespace

Ptr<Mesh> Mesh::Extrude(std::span<const glm::vec2> outline, float depth, float bevel) {
    Builder build;
    std::vector<glm::vec2> whole(outline.begin(), outline.end()), face = bevel > 0 ? Inset(outline, bevel) : whole;
    float half = depth / 2, shoulder = half - bevel;
    for (float side : {1.0f, -1.0f}) {
        auto first = std::uint32_t(build.vertices.size());
        for (glm::vec2 p : face) build.Point({p, side * half}, {0, 0, side}, p);
        auto faces = Triangles(face);
        for (std::size_t i = 0; i < faces.size(); i += 3)
            build.Face(first + faces[i], first + faces[i + (side > 0 ? 1 : 2)], first + faces[i + (side > 0 ? 2 : 1)]);
    }
    for (std::size_t i = 0; i < whole.size(); ++i) {
        std::size_t next = (i + 1) % whole.size();
        glm::vec2 along = glm::normalize(whole[next] - whole[i]);
        glm::vec3 out(along.y, -along.x, 0);
        auto wall = [&](glm::vec2 a, glm::vec2 b, float za, glm::vec2 c, glm::vec2 d, float zc, glm::vec3 normal) {
            auto first = build.Point({a, za}, normal, a);
            build.Point({b, za}, normal, b), build.Point({c, zc}, normal, c), build.Point({d, zc}, normal, d);
            build.Grid(first, 2, 2);
        };
        wall(whole[i], whole[next], -shoulder, whole[i], whole[next], shoulder, out);
        if (bevel <= 0) continue;
        wall(whole[i], whole[next], shoulder, face[i], face[next], half, glm::normalize(out + glm::vec3(0, 0, 1)));
        wall(face[i], face[next], -half, whole[i], whole[next], -shoulder, glm::normalize(out - glm::vec3(0, 0, 1)));
    }
    return build.Finish();
}

}  // namespace engine
