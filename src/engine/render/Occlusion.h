#pragma once
#include "engine/render/Target.h"

namespace engine {

struct SceneLook;
struct View;

// Darkens creases and places where things touch (ambient occlusion), and blurs what is far behind the focus.
class Occlusion {
public:
    void TakeDepth(const Target& scene);         // call this first
    void Draw(Target& scene, const View& view);  // call this before the particles are drawn
    // Call this last. Blurs everything behind the focus, with `isQuick` from fewer samples.
    void SoftenFar(Target& scene, const View& view, const SceneLook& look, bool isQuick);

private:
    void Prepare();
    Target depth_{Target::Kind::Depth}, shade_{Target::Kind::Light}, sharp_{Target::Kind::Light};
    unsigned find_ = 0, lay_ = 0, soften_[2] = {0, 0}, array_ = 0, epoch_ = 0;
};

}  // namespace engine
