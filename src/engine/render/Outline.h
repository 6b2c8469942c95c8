#pragma once
#include "engine/base/Color.h"
#include "engine/render/Solids.h"
#include "engine/render/Target.h"
#include "engine/scene/Component.h"

namespace engine {

// An outline around all meshes of its object, which fades out. Not visible at the Low quality level.
class Outline : public Component {
public:
    Outline(const Color& color, float seconds) : color_(color), lasts_(seconds), left_(seconds) {}
    void Update() override;
    Color Shown() const;
    void AddTo(DrawList& list) const;

private:
    Color color_;
    float lasts_, left_;  // seconds: how long the outline is shown, and how much of that is left
};

class Outlines {
public:
    void Draw(Target& scene, const View& view);

private:
    void Prepare();
    Solids solids_;
    Target mask_{Target::Kind::Depth};
    unsigned program_ = 0, array_ = 0, epoch_ = 0;
};

}  // namespace engine

using engine::Outline;
