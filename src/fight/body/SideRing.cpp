#include "fight/body/SideRing.h"

#include <glm/glm.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Picture.h"
#include "engine/render/Texture.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotSkeleton.h"

namespace {

const engine::Material& RingOfLight() {
    static const auto ring = [] {
        constexpr int side = 256;
        Picture picture(side, side);
        for (int y = 0; y < side; ++y)
            for (int x = 0; x < side; ++x) {
                float far = glm::length(glm::vec2(float(x) + 0.5f, float(y) + 0.5f) / (side * 0.5f) - 1.0f);
                float line = 1 - glm::smoothstep(0.0f, 0.05f, std::abs(far - 0.9f));
                float glow = far < 0.9f ? 0.3f * glm::smoothstep(0.45f, 0.9f, far) : 0.0f;
                picture.Set(x, y, Color::White.WithAlpha(std::max(line, glow)));
            }
        auto material = engine::Material::Make("sidering", Color::White);
        material->Set("_Unlit", 1).Set("_Blend", 1).SetTexture("_MainTex", Make<engine::Texture>(std::move(picture)));
        return material;
    }();
    return *ring;
}

}  // namespace

void SideRing::AddTo(engine::DrawList& list) {
    static const auto plane = Mesh::Plane({1, 1});
    glm::vec3 at = transform().Position();
    if (at.y < -0.1f) return;             // thrown off the end of the arena
    if (auto* body = Get<RobotBody>()) {  // below who lies away from where he stood
        glm::vec3 away = body->Joint(RobotSkeleton::Pelvis)->transform.Position() - at;
        at += away * glm::smoothstep(0.25f, 0.6f, glm::length(glm::vec2(away.x, away.z)));
    }
    glm::mat4 place = glm::translate(glm::mat4(1), {at.x, 0.018f, at.z});
    list.Add(*plane, RingOfLight(), glm::scale(place, {size_, 1, size_}), color_, Color::Clear, false);
}
