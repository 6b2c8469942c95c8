#pragma once
#include "engine/base/Color.h"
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

// A ring of light on the floor below a robot, in its side's colour: two of one kind are told apart.
class SideRing : public engine::Drawable {
public:
    SideRing(const Color& color, float size) : color_(color), size_(size) {}
    void AddTo(engine::DrawList& list) override;

private:
    Color color_;
    float size_;
};
