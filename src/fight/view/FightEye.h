#pragma once
#include <glm/vec3.hpp>

#include "engine/scene/Component.h"

class GameCamera;
class SpecialCamera;

// The camera that draws a fight. It stands where the fight's camera stands, shakes with heavy blows, and takes a path
// of its own for intros, special moves and victories.
class FightEye : public Component {
public:
    static FightEye* Current();

    void Shake(float strength);  // metres at first; it dies away fast
    void Punch(float degrees);   // looks closer for a moment

    void Created() override;
    void LateUpdate() override;

private:
    void Follow(const GameCamera& camera);
    bool Stage(SpecialCamera& camera);  // false when it can't see its robots
    void SetFinish(bool isSpecial);     // special moves have colours of their own
    void KeepInView(const GameCamera& camera, float view);
    float shake_ = 0, punch_ = 0;
    float aside_ = 0, up_ = 0, back_ = 0;  // metres that it has moved for who would be cut off by the picture's edge
    float stagedFor_ = 0;                  // seconds of the path
    const SpecialCamera* staged_ = nullptr;
    int stagedState_ = 0;
};
