#include "fight/arena/ArenaCrowd.h"

#include <glm/glm.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/Random.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Time.h"
#include "fight/arena/CrowdFigures.h"

namespace {

bool IsPlain() { return Renderer::GetQuality() == Renderer::Quality::Low; }

// Some come in the colours of what they are for.
Color Clothes(const ArenaCrowd::Block& block, Random& chance) {
    constexpr glm::vec3 dyes[] = {{1, 1, 1},           {1, 1, 1},          {0.8f, 0.95f, 1.3f}, {1.3f, 0.95f, 0.75f},
                                  {1.5f, 0.65f, 0.6f}, {0.6f, 0.9f, 1.6f}, {1.4f, 1.2f, 0.6f},  {1.6f, 1.6f, 1.7f}};
    Color color = Lerp(block.dark, block.bright, 0.15f + 0.85f * chance.Value() * chance.Value());
    glm::vec3 dye = dyes[chance.Range(0, int(std::size(dyes)))];
    return {color.r * dye.r, color.g * dye.g, color.b * dye.b};
}

}  // namespace

ArenaCrowd::ArenaCrowd(const Block& block)
    : paint_(engine::Material::Make("crowd", IsPlain() ? Color{1.4f, 1.4f, 1.4f} : Color::White, 0, 0.8f)),
      screenPaint_(engine::Material::Make("telephone", {0.7f, 0.85f, 1})) {
    // From lights behind. Where few lamps count, people in the dark still are people, and no drawings of them.
    const Color& seen = block.bright;
    paint_->Set("_RimColor", Lerp(seen, {0.6f, 0.7f, 0.9f}, 0.5f).WithAlpha(IsPlain() ? 0.04f : 0.13f));
    if (IsPlain()) paint_->Set("_Emission", glm::vec4(seen.r, seen.g, seen.b, 0) * 0.03f);
    screenPaint_->Set("_Unlit", 1);
    Random chance(17);  // the same people every time
    glm::vec3 row = block.to - block.from;
    int places = std::max(int(glm::length(row) / block.gap), 1);
    float facing = std::atan2(-row.z, row.x) * 57.29578f + 180;  // towards the fight, when the row runs to the right
    for (int y = 0; y < block.rows; ++y)
        for (int x = 0; x < places; ++x) {
            if (!chance.Chance(block.share)) continue;
            float along = (float(x) + 0.5f * float(y % 2) + chance.Range(-0.15f, 0.15f)) / float(places);
            Color skin = engine::Lerp({0.24f, 0.15f, 0.11f}, {0.66f, 0.48f, 0.39f}, chance.Value());
            glm::vec3 place = block.from + row * along + block.step * float(y);
            // The few lamps that count there stand over the fight: who is far behind it would be a shadow.
            float part = IsPlain() ? 1.05f + std::max(place.z - 8, 0.0f) * 0.12f : 1;
            Color lit{part, part, part};
            auto figure = std::size_t(chance.Range(0, 11)) % 6;  // few of the last kind
            guests_.push_back({place, facing + chance.Range(-15.0f, 15.0f), chance.Range(0.92f, 1.12f),
                               chance.Range(0.0f, 6.28f), chance.Value(), figure, Clothes(block, chance) * lit,
                               (skin * lit).WithAlpha(0)});
        }
}

void ArenaCrowd::AddTo(engine::DrawList& list) {
    auto time = float(std::fmod(Time::Now(), 3600));
    bool isPlain = IsPlain(), isSkipped = false;
    const CrowdFigures& people = CrowdFigures::Get(isPlain);
    for (const Guest& guest : guests_) {
        if (isPlain && (isSkipped = !isSkipped)) continue;
        bool cheers = guest.temper < excitement * 1.1f - 0.1f;
        float beat = time * (cheers ? 8.5f : 1.6f + guest.temper) + guest.phase;
        float hop = cheers ? std::abs(std::sin(beat)) * 0.22f * excitement : std::sin(beat) * 0.02f;
        glm::mat4 at =
            glm::translate(transform().World(), guest.place + glm::vec3(std::sin(beat * 0.5f) * 0.05f, hop, 0));
        at = glm::scale(glm::rotate(at, glm::radians(guest.turn), {0, 1, 0}), glm::vec3(guest.size));
        const CrowdFigures::Figure& person = people.figures[guest.figure];
        list.Add(cheers ? *person.cheering : *person.calm, *paint_, at, guest.clothes, guest.skin, false);
        if (person.films && !cheers) list.Add(*people.screen, *screenPaint_, at, Color::White, Color::Clear, false);
    }
}
