#pragma once
#include <glm/mat4x4.hpp>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"

namespace engine {

class Material;
class Mesh;

// What is drawn in one picture. Items with the same mesh and the same material can be drawn together.
class DrawList {
public:
    struct Item {
        const Mesh* mesh;
        const Material* material;
        glm::mat4 at;
        Color tint;  // multiplied with the material's colour; a low opacity fades the mesh out
        Color glow;  // light added to the mesh
        bool shadow;
    };
    // The mesh and the material must live until the frame is drawn.
    void Add(const Mesh& mesh, const Material& material, const glm::mat4& at, const Color& tint = Color::White,
             const Color& glow = Color::Clear, bool shadow = true) {
        items.push_back({&mesh, &material, at, tint, glow, shadow});
    }
    std::vector<Item> items;
    glm::vec3 eye{0, 0, 0};
};

class Drawable : public Component {
public:
    Drawable();
    ~Drawable() override;
    virtual void AddTo(DrawList& list) = 0;
    bool isFar = false;  // part of the background, see Backdrop.h
    static const std::vector<Drawable*>& All();
};

class MeshRenderer : public Drawable {
public:
    MeshRenderer() = default;
    MeshRenderer(Ptr<const Mesh> m, Ptr<Material> mat) : mesh(std::move(m)), material(std::move(mat)) {}
    void AddTo(DrawList& list) override;

    Ptr<const Mesh> mesh;
    Ptr<Material> material;
    Color tint, glow = Color::Clear;
    bool castsShadow = true;
};

}  // namespace engine

using engine::Drawable;
using engine::DrawList;
using engine::MeshRenderer;
