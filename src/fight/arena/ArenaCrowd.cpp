#include "fight/arena/ArenaCrowd.h"

#include <glm/glm.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/Random.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Time.h"

namespace {

bool IsPlain() { return engine::Renderer::GetQuality() == engine::Renderer::Quality::Low; }

// Few triangles: there are hundreds of them, in the dark.
constexpr glm::vec3 CalmHand{0.29f, 0.62f, 0.05f}, RaisedHand{0.41f, 1.82f, 0};

Ptr<Mesh> MakeGuest(bool cheers) {
    constexpr glm::vec2 torso[] = {{0.17f, -0.3f}, {0.2f, -0.1f},  {0.29f, 0.16f},
                                   {0.27f, 0.25f}, {0.09f, 0.33f}, {0.08f, 0.4f}};
    constexpr glm::vec2 plainTorso[] = {{0.13f, -0.95f}, {0.29f, 0.16f}, {0.08f, 0.4f}};
    auto guest = Make<Mesh>();
    guest->Add(*Mesh::Sphere(0.28f, IsPlain() ? 6 : 8), glm::translate(glm::mat4(1), {0, 1.48f, -0.04f}));  // a cap
    glm::mat4 flat = glm::scale(glm::translate(glm::mat4(1), {0, 0.95f, 0}), {1, 1, 0.62f});
    guest->Add(*(IsPlain() ? Mesh::Lathe(plainTorso, 6) : Mesh::Lathe(torso, 7)), flat);
    auto add = [&](Ptr<Mesh> part, glm::vec3 at, float lean = 0) {
        glm::mat4 place = glm::translate(glm::mat4(1), at);
        guest->Add(*part, glm::rotate(place, lean, {0, 0, 1}));
    };
    for (float side : {-1.0f, 1.0f}) {
        auto arm = Mesh::Box({0.11f, 0.55f, 0.11f});
        add(arm, cheers ? glm::vec3(side * 0.33f, 1.5f, 0) : glm::vec3(side * 0.29f, 0.92f, 0.03f),
            cheers ? side * -0.25f : 0);
        if (!IsPlain()) add(Mesh::Box({0.14f, 0.7f, 0.16f}), {side * 0.1f, 0.34f, 0}, side * 0.06f);
    }
    return guest;
}

// The parts of a spectator that have the colour of his skin.
Ptr<Mesh> MakeSkin(bool cheers) {
    auto skin = Make<Mesh>();
    skin->Add(*Mesh::Sphere(0.25f, IsPlain() ? 6 : 8), glm::translate(glm::mat4(1), {0, 1.44f, 0}));
    glm::vec3 hand = cheers ? RaisedHand : CalmHand;
    for (float side : {-1.0f, 1.0f})
        if (!IsPlain())
            skin->Add(*Mesh::Box({0.1f, 0.13f, 0.1f}), glm::translate(glm::mat4(1), hand * glm::vec3(side, 1, 1)));
    return skin;
}

}  // namespace

ArenaCrowd::ArenaCrowd(const Block& block)
    : calm_(MakeGuest(false)),
      cheering_(MakeGuest(true)),
      calmSkin_(MakeSkin(false)),
      cheeringSkin_(MakeSkin(true)),
      paint_(engine::Material::Make("crowd", Color::White, 0, 0.8f)) {
    Random chance(17);  // the same people every time
    glm::vec3 row = block.to - block.from;
    int places = std::max(int(glm::length(row) / block.gap), 1);
    float facing = std::atan2(-row.z, row.x) * 57.29578f + 180;  // towards the fight, when the row runs to the right
    for (int y = 0; y < block.rows; ++y)
        for (int x = 0; x < places; ++x) {
            if (!chance.Chance(block.share)) continue;
            float along = (float(x) + 0.5f * float(y % 2) + chance.Range(-0.15f, 0.15f)) / float(places);
            Color color = Lerp(block.dark, block.bright, chance.Value() * chance.Value());
            color.r *= chance.Range(0.8f, 1.3f), color.b *= chance.Range(0.8f, 1.3f);
            Color skin = engine::Lerp({0.24f, 0.15f, 0.11f}, {0.66f, 0.48f, 0.39f}, chance.Value());
            guests_.push_back({block.from + row * along + block.step * float(y), facing + chance.Range(-15.0f, 15.0f),
                               chance.Range(0.9f, 1.15f), chance.Range(0.0f, 6.28f), chance.Value(), color, skin});
        }
}

void ArenaCrowd::AddTo(engine::DrawList& list) {
    auto time = float(std::fmod(Time::Now(), 3600));
    bool isSparse = Renderer::GetQuality() == Renderer::Quality::Low, isSkipped = false;
    for (const Guest& guest : guests_) {
        if (isSparse && (isSkipped = !isSkipped)) continue;
        bool cheers = guest.temper < excitement * 1.1f - 0.1f;
        float beat = time * (cheers ? 8.5f : 1.6f + guest.temper) + guest.phase;
        float hop = cheers ? std::abs(std::sin(beat)) * 0.22f * excitement : std::sin(beat) * 0.02f;
        glm::mat4 at =
            glm::translate(transform().World(), guest.place + glm::vec3(std::sin(beat * 0.5f) * 0.05f, hop, 0));
        at = glm::scale(glm::rotate(at, glm::radians(guest.turn), {0, 1, 0}), glm::vec3(guest.size));
        list.Add(cheers ? *cheering_ : *calm_, *paint_, at, guest.color, Color::Clear, false);
        list.Add(cheers ? *cheeringSkin_ : *calmSkin_, *paint_, at, guest.skin, Color::Clear, false);
    }
}
