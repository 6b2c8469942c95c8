#pragma once
#include <array>

#include "engine/render/Target.h"

namespace engine {

struct SceneLook;
struct View;

// The passes over the whole picture: glow around what is bright, then colours as the screen can show them.
class Finish {
public:
    // Draws into the framebuffer; a clear picture keeps its opacity and has its upper row first;
    // the edges of a stepped one are smoothed.
    void Draw(const Target& scene, unsigned into, glm::ivec2 size, const SceneLook& look, const View& view, bool clear,
              bool stepped);

    // The same for a plain picture, into the window; again: it is that of the last time.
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
        even_{Target::Kind::Shown};  // of plain pictures
    unsigned final_[4] = {};         // 1 more with what is rarely asked for, 2 more for a picture with stepped edges
    unsigned plainFinal_[2] = {}, plainEven_[2] = {}, plainGlow_ = 0, plainLens_ = 0, plainCopy_ = 0;
    unsigned down_ = 0, up_ = 0, flare_ = 0, blank_ = 0, array_ = 0, epoch_ = 0;
};

}  // namespace engine
