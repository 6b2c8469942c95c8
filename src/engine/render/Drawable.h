#pragma once
#include <glm/mat4x4.hpp>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"

namespace engine {

class Material;
class Mesh;

// What is to be drawn in one picture. Equal solids of equal material are drawn together.
class DrawList {
public:
    struct Item {
        const Mesh* mesh;
        const Material* material;
        glm::mat4 at;
        Color tint;  // times the material's colour; its opacity fades the solid away
        Color glow;  // light added to it: a flash when it is hit, a lamp that is switched on
        bool shadow;
    };
    // Both must live until the picture is drawn.
    void Add(const Mesh& mesh, const Material& material, const glm::mat4& at, const Color& tint = Color::White,
             const Color& glow = Color::Clear, bool shadow = true) {
        items.push_back({&mesh, &material, at, tint, glow, shadow});
    }
    std::vector<Item> items;
    glm::vec3 eye{0, 0, 0};  // where the camera stands
};

// A component that the renderer shows while it runs. Layers can be left out by a camera.
class Drawable : public Component {
public:
    Drawable();
    ~Drawable() override;
    virtual void AddTo(DrawList& list) = 0;
    bool isFar = false;  // stands behind all that matters: see Backdrop
    static const std::vector<Drawable*>& All();
};

// The plain one: a solid at its object's place.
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
