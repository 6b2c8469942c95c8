#pragma once
#include "engine/scene/Component.h"

class AnimationController;
enum class CharacterState : int;

// In a team fight a robot that waits outside comes in for its team mate's strongest special move: it stands behind the
// opponent, and strikes with the last blow. It is only seen: the rules know nothing of it.
class SpecialGuestController : public Component {
public:
    void Created() override;
    void Update() override;

private:
    void OnStateChange(AnimationController* robot, CharacterState old, CharacterState now);
    void PlayGuest(AnimationController& performer, CharacterState special);
    void StopGuest();

    Ref<SceneObject> guest_;
    Ref<AnimationController> performer_;
    float strikesAt_ = 0;  // seconds of the performer's clip
    bool hasStruck_ = false;
};
