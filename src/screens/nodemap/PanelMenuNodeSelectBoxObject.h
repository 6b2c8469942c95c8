#pragma once
#include "screens/nodemap/FlyingCounter.h"
#include "ui/ParticleSpawnner.h"

// The boxes that the player has gathered on his way. They are opened at its end.
class PanelMenuNodeSelectBoxObject : public FlyingCounter {
public:
    void SetRewardBoxes(int count);                                       // without any it hides
    void AddRewardBox(glm::vec3 from, const std::string& icon, int amt);  // from a place in the world
    bool TweenActive() const { return tweenActive; }
    HANDLER(OnButton_Boxes);  // shows them

protected:
    WIDGET(UILabel, labelCount);
    WIDGET(ParticleSpawnner, vfxCollect);

private:
    Routine DelayedAddRewardBox(glm::vec3 from);

    int total = 0;
    bool tweenActive = false;
};
