#include "fight/body/FloorMarks.h"

#include <glm/glm.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Picture.h"
#include "engine/render/Texture.h"

namespace {

Color Spot(float far) {
    float dark = glm::clamp(1 - far, 0.0f, 1.0f);
    return {0, 0, 0, dark * dark * (3 - 2 * dark)};
}

Color RingOfLight(float far) {
    float line = 1 - glm::smoothstep(0.0f, 0.05f, std::abs(far - 0.9f));
    float glow = far < 0.9f ? 0.3f * glm::smoothstep(0.45f, 0.9f, far) : 0.0f;
    return Color::White.WithAlpha(std::max(line, glow));
}

// A round picture on the floor. `paint` returns the colour for a distance from the centre; 1 is the edge.
Ptr<engine::Material> Mark(const char* name, int side, Color (*paint)(float far)) {
    Picture picture(side, side);
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x)
            picture.Set(x, y,
                        paint(glm::length(glm::vec2(float(x) + 0.5f, float(y) + 0.5f) / (float(side) * 0.5f) - 1.0f)));
    auto material = engine::Material::Make(name, Color::White);
    material->Set("_Unlit", 1).Set("_Blend", 1).SetTexture("_MainTex", Make<engine::Texture>(std::move(picture)));
    material->Set("_Mark", paint == Spot ? 1 : 2);
    return material;
}

void Lay(engine::DrawList& list, const engine::Material& mark, glm::vec3 at, float size, const Color& color) {
    static const auto plane = Mesh::Plane({1, 1});
    list.Add(*plane, mark, glm::scale(glm::translate(glm::mat4(1), at), {size, 1, size}), color, Color::Clear, false);
}

}  // namespace

void FootShadow::AddTo(engine::DrawList& list) {
    static const auto spot = Mark("footshadow", 64, Spot);
    glm::vec3 foot = transform().Position();
    float near = 1 - glm::clamp(foot.y / reach_, 0.0f, 1.0f), size = size_ * (1.5f - 0.5f * near);
    if (near > 0) Lay(list, *spot, {foot.x, 0.012f, foot.z}, size, Color::White.WithAlpha(near * near * 0.95f));
}

void SideRing::AddTo(engine::DrawList& list) {
    static const auto ring = Mark("sidering", 256, RingOfLight);
    glm::vec3 at = transform().Position();
    if (at.y < -0.1f) return;  // no ring for a robot that was thrown over the end of the arena
    // The ring is below a fallen robot's body, which may lie beside the robot's own position.
    glm::vec3 away = pelvis_->transform.Position() - at;
    at += away * glm::smoothstep(0.25f, 0.6f, glm::length(glm::vec2(away.x, away.z)));
    Lay(list, *ring, {at.x, 0.018f, at.z}, size_, color_);
}
