#include "fight/camera/ArenaSpecialCamera.h"

#include <glm/common.hpp>

#include "engine/input/Input.h"
#include "engine/scene/Time.h"
#include "fight/events/PanelGameCameraFadeEvents.h"

namespace {

constexpr float FadeSeconds = 0.25f;  // the picture fades in from black when the flight begins, and out when it ends

struct Flight {
    float seconds;
    glm::vec3 from, to, fromAim, toAim;
};
constexpr Flight ArenaAnimation[] = {{1.5f, {-5.4f, 3.2f, -5}, {-2.8f, 1.9f, -4.4f}, {0.6f, 1.8f, 1}, {0, 1.2f, 0}},
                                     {1.5f, {4.6f, 0.5f, -3}, {1.2f, 1.2f, -5.6f}, {-0.6f, 1.5f, 0}, {0, 1.3f, 0}}};

}  // namespace

void ArenaSpecialCamera::PlaySPCam(Callback<> over) {
    delegateArenaAnimationOver = over;
    bSPCamActive = true;
    SpCamAnimIndex = 0, seconds_ = 0;
    Place();
    PanelGameCameraFadeEvents::OnFadeInEvent(FadeSeconds);
}

void ArenaSpecialCamera::Place() {
    const Flight& part = ArenaAnimation[SpCamAnimIndex];
    float share = glm::smoothstep(-0.2f, 1.2f, seconds_ / part.seconds);
    transform().SetPosition(glm::mix(part.from, part.to, share));
    transform().LookAt(glm::mix(part.fromAim, part.toAim, share));
}

bool ArenaSpecialCamera::SkipIntro() { return Input::WasAnyPressed(); }

void ArenaSpecialCamera::Update() {
    if (!bSPCamActive) return;
    if (SkipIntro()) return DisableSPCam();
    float before = seconds_;
    seconds_ += Time::Delta();
    bool isLast = SpCamAnimIndex + 1 == std::size(ArenaAnimation);
    float length = ArenaAnimation[SpCamAnimIndex].seconds, fadeAt = length - FadeSeconds;
    if (isLast && before < fadeAt && seconds_ >= fadeAt) PanelGameCameraFadeEvents::OnFadeOutEvent(FadeSeconds);
    if (seconds_ >= length) {
        if (isLast) return DisableSPCam();
        ++SpCamAnimIndex, seconds_ = 0;
    }
    Place();
}

void ArenaSpecialCamera::DisableSPCam() {
    bSPCamActive = false;
    std::exchange(delegateArenaAnimationOver, {})();
}
