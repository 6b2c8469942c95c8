#pragma once
#include "engine/base/Color.h"
#include "engine/render/Drawable.h"

// A ring of light on the floor below a robot, in its side's colour: two of one kind are told apart.
class SideRing : public engine::Drawable {
public:
    SideRing(const Color& color, float size) : color_(color), size_(size) {}
    void AddTo(engine::DrawList& list) override;

private:
    Color color_;
    float size_;
};
