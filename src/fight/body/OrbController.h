#pragma once
#include "engine/scene/Component.h"

// Two orbs that float beside a part of the robot, and follow it a little late.
class OrbController : public Component {
public:
    // The square of a distance in metres. An orb that is further away from its place jumps there.
    static constexpr float THRESHOLD = 10;

    Ref<SceneObject> leftOrb, rightOrb;
    Ref<SceneObject> baseObject;
    glm::vec3 leftOrbAmplitude{0, 0, 0}, leftOrbFrequency{0, 0, 0};
    glm::vec3 rightOrbAmplitude{0, 0, 0}, rightOrbFrequency{0, 0, 0};
    float trailingSpeed = 10;

    void Start() override;
    void Update() override;

private:
    void Follow(SceneObject& orb, glm::vec3 relative, glm::vec3 amplitude, glm::vec3 frequency, glm::vec3& last);
    glm::vec3 leftOrbRelative{0, 0, 0}, rightOrbRelative{0, 0, 0}, leftOrbPrev{0, 0, 0}, rightOrbPrev{0, 0, 0};
};
