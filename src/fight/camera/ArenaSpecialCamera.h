#pragma once
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

// Flies through an arena before its first intro, in two parts, and says when it is there. A touch ends it at once.
class ArenaSpecialCamera : public Component {
public:
    void PlaySPCam(Callback<> over);
    bool bSPCamActive = false;

    void Update() override;

private:
    static bool SkipIntro();
    void Place();
    void DisableSPCam();

    Callback<> delegateArenaAnimationOver;
    std::size_t SpCamAnimIndex = 0;
    float seconds_ = 0;  // of the part that plays
};
