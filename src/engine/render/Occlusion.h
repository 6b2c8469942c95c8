#pragma once
#include "engine/render/Target.h"

namespace engine {

struct SceneLook;
struct View;

// What the depth of the picture tells: less light in creases and where things touch, and what lies far behind those
// whom a scene is about.
class Occlusion {
public:
    void TakeDepth(const Target& scene);         // first
    void Draw(Target& scene, const View& view);  // over the solids, before what has no depth
    void SoftenFar(Target& scene, const View& view, const SceneLook& look,
                   bool isQuick);  // after it: what is behind the focus

private:
    void Prepare();
    Target depth_{Target::Kind::Depth}, shade_{Target::Kind::Light}, sharp_{Target::Kind::Light};
    unsigned find_ = 0, lay_ = 0, soften_[2] = {0, 0}, array_ = 0, epoch_ = 0;
};

}  // namespace engine
