#pragma once
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

// Flies through the arena before the intros. Any button ends the flight.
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
    float seconds_ = 0;  // since the current part of the flight began
};
