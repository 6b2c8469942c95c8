#pragma once
#include "engine/base/Color.h"
#include "engine/render/Drawable.h"

// A soft dark spot on the floor below a part of the body. The nearer the part is, the darker the spot.
class FootShadow : public engine::Drawable {
public:
    // `reach`: the height above which there is no shadow.
    FootShadow(float size, float reach) : size_(size), reach_(reach) {}
    void AddTo(engine::DrawList& list) override;

private:
    float size_, reach_;
};

// A ring of light on the floor below a robot, in the colour of its side.
class SideRing : public engine::Drawable {
public:
    SideRing(const Color& color, float size, SceneObject& pelvis) : color_(color), size_(size), pelvis_(&pelvis) {}
    void AddTo(engine::DrawList& list) override;

private:
    Color color_;
    float size_;
    Ref<SceneObject> pelvis_;
};
