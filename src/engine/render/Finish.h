#pragma once
#include <array>

#include "engine/render/Target.h"

namespace engine {

struct SceneLook;
struct View;

// Post-processing: adds glow around bright areas and converts the light to screen colours.
class Finish {
public:
    // With `clear`, the background is transparent and the top row comes first. With `stepped`, edges are smoothed.
    void Draw(const Target& scene, unsigned into, glm::ivec2 size, const SceneLook& look, const View& view, bool clear,
              bool stepped);

    // For the Low quality level. `again` shows the last result once more.
    void DrawPlain(const Target& scene, glm::ivec2 size, const SceneLook& look, bool again);

private:
    static constexpr int Levels = 5;
    void Prepare();
    void Whole(unsigned program, unsigned from);
    void LightPlain(const Target& scene, const SceneLook& look, bool isUsual, bool isLast);
    void Soften(const Target& scene, glm::ivec2 size);
    void DrawFlares(const SceneLook& look, const View& view);
    std::array<Target, Levels> levels_{Target(Target::Kind::Light), Target(Target::Kind::Light),
                                       Target(Target::Kind::Light), Target(Target::Kind::Light),
                                       Target(Target::Kind::Light)};
    Target soft_{Target::Kind::Light}, flares_{Target::Kind::Light};
    Target glow_{Target::Kind::Light}, halo_{Target::Kind::Light}, lens_{Target::Kind::Shown},
        even_{Target::Kind::Shown};  // `glow_`, `halo_`, `lens_` and `even_` are for the Low quality level
    // Shader programs. Of `final_`, number 1 also handles rare effects, 2 also smooths edges, 3 does both.
    unsigned final_[4] = {};
    unsigned plainFinal_[2] = {}, plainEven_[2] = {}, plainGlow_ = 0, plainLens_ = 0, plainCopy_ = 0;
    unsigned down_ = 0, up_ = 0, flare_ = 0, blank_ = 0, array_ = 0, epoch_ = 0;
};

}  // namespace engine
