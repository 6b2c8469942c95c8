#pragma once
#include "engine/scene/Component.h"

class AnimationController;
class RobotBody;
class RobotConfig;
struct FightEffect;

// Makes a fight visible: an arena around it, bodies for its robots, effects where blows land, and the eye that watches.
// It comes with an arena's scene while a window is open, and only reads the rules: a fight goes the same way without
// it.
class FightView : public Component {
public:
    void Created() override;
    void Update() override;

    static void BuildBody(RobotConfig& robot);

private:
    void OnPlayVFX(const FightEffect& effect);
    void OnLastBlow(AnimationController* beaten, float seconds);
};
