#pragma once
#include "engine/render/Solids.h"
#include "engine/render/Target.h"

namespace engine {

// Draws the background at the Low quality level: a small picture, which can be shown again in the next frame, shifted
// to follow the camera.
class Backdrop {
public:
    static constexpr int MostLamps = 8;
    void Forget() { isForgotten_ = true; }

    // Call these three functions in this order, in each frame. `Draw` only if `IsDue` returns true.
    bool IsDue(const View& view, const SceneLook& look);
    void Draw(const DrawList& far, const View& view, const SceneLook& look, const Lamps& lamps);
    void Show(View& view);
    int DrawCalls() const { return solids_.DrawCalls(); }

private:
    bool IsNew();
    void DrawSharp(View view, const SceneLook& look, const Lamps& lamps);
    void Soften();

    Solids solids_;
    Target sharp_{Target::Kind::Shown, true}, soft_[2]{Target(Target::Kind::Shown), Target(Target::Kind::Shown)};
    glm::mat4 sharpFrom_{0}, softFrom_{0};
    bool isForgotten_ = false, isSoft_ = false, isDrawn_ = false, hasLeapt_ = false, isCut_ = false;
    unsigned soften_[2] = {0, 0}, array_ = 0, epoch_ = 0;
};

}  // namespace engine
