#include "fight/body/FootShadow.h"

#include <glm/glm.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Picture.h"
#include "engine/render/Texture.h"

namespace {

const engine::Material& Spot() {
    static const auto spot = [] {
        constexpr int side = 64;
        Picture picture(side, side);
        for (int y = 0; y < side; ++y)
            for (int x = 0; x < side; ++x) {
                float far = glm::length(glm::vec2(float(x) + 0.5f, float(y) + 0.5f) / (side * 0.5f) - 1.0f);
                float dark = glm::clamp(1 - far, 0.0f, 1.0f);
                picture.Set(x, y, Color{0, 0, 0, dark * dark * (3 - 2 * dark)});
            }
        auto material = engine::Material::Make("footshadow", Color::Black);
        material->Set("_Unlit", 1).Set("_Blend", 1).SetTexture("_MainTex", Make<engine::Texture>(std::move(picture)));
        return material;
    }();
    return *spot;
}

}  // namespace

void FootShadow::AddTo(engine::DrawList& list) {
    static const auto plane = Mesh::Plane({1, 1});
    glm::vec3 foot = transform().Position();
    float near = 1 - glm::clamp(foot.y / reach_, 0.0f, 1.0f), size = size_ * (1.5f - 0.5f * near);
    if (near <= 0) return;
    glm::mat4 at = glm::translate(glm::mat4(1), {foot.x, 0.012f, foot.z});
    list.Add(*plane, Spot(), glm::scale(at, {size, 1, size}), Color::White.WithAlpha(near * near * 0.95f), Color::Clear,
             false);
}
