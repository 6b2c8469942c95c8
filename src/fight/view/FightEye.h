#pragma once
#include <glm/vec3.hpp>
#include <initializer_list>

#include "engine/scene/Component.h"

class AnimationController;
class GameCamera;
class SpecialCamera;

// The camera that draws a fight. It stands where the fight's camera stands, shakes with heavy blows, and takes a path
// of its own for intros, special moves and victories.
class FightEye : public Component {
public:
    static FightEye* Current();

    void Shake(float strength);                  // metres at first; it dies away fast
    void Punch(float degrees);                   // looks closer for a moment
    void CloseIn(float degrees, float seconds);  // and stays there for that long, in real time

    void Created() override;
    void LateUpdate() override;

private:
    void Follow(const GameCamera& camera);
    bool Stage(SpecialCamera& camera);                              // false when it can't see its robots
    void SetFinish(bool isSpecial);                                 // special moves have colours of their own
    bool StageShot(SpecialCamera& camera, const GameCamera& game);  // as the special move's own clip says
    void StepBack(std::initializer_list<const AnimationController*> robots, float view, bool isCut,
                  bool isForHeads = false);
    void KeepInView(const GameCamera& camera, float view);
    float shake_ = 0, punch_ = 0;
    float close_ = 0, closeFor_ = 0, closeNow_ = 0;
    float aside_ = 0, up_ = 0, back_ = 0;  // metres that it has moved for who would be cut off by the picture's edge
    float stagedFor_ = 0;                  // seconds of the path
    float looksAt_ = 1;                    // how high
    float stepped_ = 0;                    // metres that it has gone back in a scene
    float shotAt_ = -1;                    // when the shot that is shown began
    glm::vec3 aim_{0, 0, 0};
    const SpecialCamera* staged_ = nullptr;
    int stagedState_ = 0;
};
