#include "fight/arena/ArenaCrowd.h"

#include <glm/glm.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/Random.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Time.h"
#include "fight/arena/CrowdCards.h"
#include "fight/arena/CrowdFigures.h"

namespace {

Color Clothes(const ArenaCrowd::Block& block, Random& chance) {
    constexpr glm::vec3 dyes[] = {{1, 1, 1},           {1, 1, 1},          {0.8f, 0.95f, 1.3f}, {1.3f, 0.95f, 0.75f},
                                  {1.5f, 0.65f, 0.6f}, {0.6f, 0.9f, 1.6f}, {1.4f, 1.2f, 0.6f},  {1.6f, 1.6f, 1.7f}};
    Color color = Lerp(block.dark, block.bright, 0.15f + 0.85f * chance.Value() * chance.Value());
    glm::vec3 dye = dyes[chance.Range(0, int(std::size(dyes)))];
    return {color.r * dye.r, color.g * dye.g, color.b * dye.b};
}

}  // namespace

ArenaCrowd::ArenaCrowd(const Block& block)
    : paint_(engine::Material::Make("crowd", Color::White, 0, 0.8f)),
      screenPaint_(engine::Material::Make("telephone", {0.7f, 0.85f, 1})) {
    paint_->Set("_RimColor", Lerp(block.bright, {0.6f, 0.7f, 0.9f}, 0.5f).WithAlpha(0.13f));
    screenPaint_->Set("_Unlit", 1);
    Random chance(17);
    glm::vec3 row = block.to - block.from;
    int places = std::max(int(glm::length(row) / block.gap), 1);
    float facing = std::atan2(-row.z, row.x) * 57.29578f + 180;
    for (int y = 0; y < block.rows; ++y)
        for (int x = 0; x < places; ++x) {
            if (!chance.Chance(block.share)) continue;
            float along = (float(x) + 0.5f * float(y % 2) + chance.Range(-0.15f, 0.15f)) / float(places);
            Color skin = engine::Lerp({0.24f, 0.15f, 0.11f}, {0.66f, 0.48f, 0.39f}, chance.Value());
            auto figure = std::size_t(chance.Range(0, 11)) % 6;
            guests_.push_back({block.from + row * along + block.step * float(y), facing + chance.Range(-15.0f, 15.0f),
                               chance.Range(0.92f, 1.12f), chance.Range(0.0f, 6.28f), chance.Value(), figure,
                               std::size_t(y * 3 / block.rows), Clothes(block, chance), skin});
        }
}

glm::vec3 ArenaCrowd::PlaceOf(const Guest& guest) const {
    auto time = float(std::fmod(Time::Now(), 3600));
    bool cheers = Cheers(guest);
    float beat = time * (cheers ? 8.5f : 1.6f + guest.temper) + guest.phase;
    float hop = cheers ? std::abs(std::sin(beat)) * 0.22f * excitement : std::sin(beat) * 0.02f;
    return guest.place + glm::vec3(std::sin(beat * 0.5f) * 0.05f, hop, 0);
}

void ArenaCrowd::AddTo(engine::DrawList& list) {
    if (Renderer::GetQuality() == Renderer::Quality::Low) {
        if (!std::exchange(isLit_, true)) Illuminate();
        return AddCards(list);
    }
    const CrowdFigures& people = CrowdFigures::Get();
    for (const Guest& guest : guests_) {
        glm::mat4 at = glm::translate(transform().World(), PlaceOf(guest));
        at = glm::scale(glm::rotate(at, glm::radians(guest.turn), {0, 1, 0}), glm::vec3(guest.size));
        const CrowdFigures::Figure& person = people.figures[guest.figure];
        bool cheers = Cheers(guest);
        list.Add(cheers ? *person.cheering : *person.calm, *paint_, at, guest.clothes, guest.skin.WithAlpha(0), false);
        if (person.films && !cheers) list.Add(*people.screen, *screenPaint_, at, Color::White, Color::Clear, false);
    }
}

void ArenaCrowd::Illuminate() {
    const engine::SceneLook& look = Renderer::Look();
    const Color& sky = look.skyTop;
    float day = 0.25f + std::pow((sky.r + sky.g + sky.b) / 3, 2.2f) * 1.6f;
    for (Guest& guest : guests_) {
        glm::vec3 light = engine::Light::AllAt(transform().World() * glm::vec4(guest.place + glm::vec3(0, 1.4f, 0), 1));
        light = glm::mix(light, glm::vec3(glm::dot(light, glm::vec3(1 / 3.0f))), 0.5f);
        light = glm::pow((light + day) / look.exposure, glm::vec3(1 / 2.2f));
        // Keeps the crowd dull, so that the robots stand out.
        auto lit = [&](const Color& c) {
            constexpr float brightest = 0.5f;
            glm::vec3 color = glm::vec3(c.r, c.g, c.b) * light;
            float bright = glm::dot(color, glm::vec3(1 / 3.0f)) + 1e-4f;
            color = glm::mix(color, glm::vec3(bright), 0.3f) * brightest * (1 - std::exp(-bright / brightest)) / bright;
            return Color{color.r, color.g, color.b};
        };
        guest.clothes = lit(guest.clothes), guest.skin = lit(guest.skin);
    }
}

void ArenaCrowd::AddCards(engine::DrawList& list) const {
    const CrowdCards& cards = CrowdCards::Get();
    const auto* eye = engine::Camera::Main();
    glm::vec3 look = eye ? eye->transform().Forward() : glm::vec3(0, 0, 1);
    look = glm::normalize(glm::vec3(look.x, 0, look.z + 1e-4f));
    const glm::mat4 turned({-look.z, 0, look.x, 0}, {0, 1, 0, 0}, {-look, 0}, {0, 0, 0, 1});
    for (const Guest& guest : guests_) {
        glm::mat4 at = glm::scale(turned, glm::vec3(guest.size));
        at[3] = transform().World() * glm::vec4(PlaceOf(guest), 1);
        const CrowdCards::Person& person = cards.people[guest.figure];
        list.Add(Cheers(guest) ? *person.cheering : *person.calm, *cards.paints[guest.depth], at, guest.clothes,
                 guest.skin, false);
    }
}
