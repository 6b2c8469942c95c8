#pragma once
#include "engine/render/Drawable.h"

// The soft dark spot on the floor below a foot, or below what lies there: the nearer it is, the darker. It keeps a
// robot on the ground whatever the lamps do.
class FootShadow : public engine::Drawable {
public:
    FootShadow(float size, float reach) : size_(size), reach_(reach) {}  // above the reach nothing is darkened
    void AddTo(engine::DrawList& list) override;

private:
    float size_, reach_;
};
