#pragma once
#include "engine/render/Drawable.h"

// The soft dark spot on the floor below a foot: the nearer the foot, the darker. It keeps a robot on the ground
// whatever the lamps do.
class FootShadow : public engine::Drawable {
public:
    explicit FootShadow(float size) : size_(size) {}
    void AddTo(engine::DrawList& list) override;

private:
    float size_;
};
