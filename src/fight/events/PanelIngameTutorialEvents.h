#pragma once
#include <glm/vec3.hpp>
#include <string>

#include "engine/base/Event.h"
#include "engine/scene/SceneObject.h"

enum class ANALOG_STATE : int;
enum class eTutorialControlState : int;

struct PanelIngameTutorialEvents {
    static inline Event<bool /*enable*/, bool /*raised*/, bool /*instant*/> OnTutorialEnableEvent;
    static inline Event<const std::string&, bool /*tween*/, bool /*box*/, float /*seconds*/> OnSetTutorialTextEvent;
    static inline Event<const std::string&, bool /*tween*/, bool /*box*/, float /*seconds*/> OnSetSPTutorialTextEvent;
    static inline Event<glm::vec3> OnRIPOFFTutorialTweenPosEvent;
    static inline Event<ANALOG_STATE, bool /*tween*/> OnJoyStickTweenEvent;
    static inline Event<bool /*stop*/> OnJoyStickStopEvent;  // locks the stick while the tutorial asks for a button
    static inline Event<Ref<SceneObject>> OnGetFtueSpBar, OnGetControlsObjs;
    static inline Event<> onJoySticEnableEvent;
    static inline Event<eTutorialControlState> OnPerformSpecial;
    static inline Event<> OnTapPerform;
    static inline Event<bool /*show*/> OnTapButtonShowEvent;
};
