#pragma once
#include "engine/render/Target.h"

namespace engine {

struct View;

// Less light in creases and where things touch, as the depth of the picture tells.
class Occlusion {
public:
    void Draw(Target& scene, const View& view);  // over the solids, before what has no depth

private:
    void Prepare();
    Target depth_{Target::Kind::Depth}, shade_{Target::Kind::Light};
    unsigned find_ = 0, lay_ = 0, array_ = 0, epoch_ = 0;
};

}  // namespace engine
