#pragma once
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/render/Drawable.h"

class RobotPiece : public engine::Drawable {
public:
    struct Solid {
        Ptr<const engine::Mesh> mesh;
        Ptr<engine::Material> paint;
    };
    std::vector<Solid> solids;
    Color tint, glow = Color::Clear;
    int loose = 0;
    bool isLost = false;

    void AddTo(engine::DrawList& list) override;
};
