#pragma once
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/scene/Component.h"

class GameCamera;
class RobotConfig;

ENUM(eSpCameraState, None_, Intro, Win, SpecialMove1, SpecialMove2, SpecialMove3, RipOff, TitleVictory, Pin, Ladder)

class SpecialCamera : public Component {
public:
    eSpCameraState SPCamState() const { return spcam_state; }
    void SetSPCamState(eSpCameraState state, const std::string& caption = {});
    void SetHandles(GameCamera* cam);
    void LoadCameraAnimations(const RobotConfig& robot);
    void AddFadeEventsToIntro(const RobotConfig& robot);

    float m_fIntroFadeDuration = 0.25f;  // seconds
    bool bSPCamActive = false;
    float CameraSpeed = 1, defaultSpeed = 1;
    Ref<GameCamera> hGameCamera;

private:
    void FadeOutIntroEnd(float fduration);
    eSpCameraState spcam_state = eSpCameraState::None_;
    std::vector<eSpCameraState> unfilmed_;
};
