#pragma once
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/render/Drawable.h"

// What is drawn of a robot at one joint. It disappears together with the joint's object.
class RobotPiece : public engine::Drawable {
public:
    struct Solid {
        Ptr<const engine::Mesh> mesh;
        Ptr<engine::Material> paint;
    };
    std::vector<Solid> solids;
    Color tint, glow = Color::Clear;
    int loose = 0;
    bool isLost = false;  // the piece has come off

    void AddTo(engine::DrawList& list) override;
};
