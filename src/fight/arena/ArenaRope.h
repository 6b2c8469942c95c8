#pragma once
#include <glm/vec3.hpp>

#include "engine/base/Ptr.h"
#include "engine/render/Drawable.h"

// A rope of the ring. It gives way to a robot that is thrown against it, and swings afterwards.
class ArenaRope : public engine::Drawable {
public:
    ArenaRope(glm::vec3 from, glm::vec3 to, float thick, Ptr<engine::Material> paint);

    void Touch(glm::vec3 ball, float radius);  // pushes the rope aside if this ball touches it; call it in each frame
    void Shake(float metres);

    void Update() override;
    void AddTo(engine::DrawList& list) override;

private:
    glm::vec3 Place(float along) const;
    bool IsStill() const;

    glm::vec3 from_, to_;
    Ptr<engine::Mesh> piece_;
    Ptr<engine::Material> paint_;
    // How far the rope was pulled and in which direction; at which point of the rope, from 0 at one end to 1 at the
    // other.
    glm::vec3 pulledBy_{0, 0, 0};
    float pulledAt_ = 0.5f;
    float sinceRelease_ = 0;
};
