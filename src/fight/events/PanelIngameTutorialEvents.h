#pragma once
#include <glm/vec3.hpp>
#include <string>

#include "engine/base/Event.h"
#include "engine/scene/SceneObject.h"

enum class ANALOG_STATE : int;
enum class eTutorialControlState : int;

// The guide inside the first fights. `PanelIngameTutorial` derives from it.
struct PanelIngameTutorialEvents {
    static Event<bool /*enable*/, bool /*raised*/, bool /*instant*/> OnTutorialEnableEvent;
    static Event<const std::string&, bool /*tween*/, bool /*box*/, float /*seconds*/> OnSetTutorialTextEvent;
    static Event<const std::string&, bool /*tween*/, bool /*box*/, float /*seconds*/> OnSetSPTutorialTextEvent;
    static Event<glm::vec3> OnRIPOFFTutorialTweenPosEvent;
    static Event<ANALOG_STATE, bool /*tween*/> OnJoyStickTweenEvent;
    static Event<bool /*stop*/> OnJoyStickStopEvent;  // locks the stick while only a button counts
    static Event<Ref<SceneObject>> OnGetDPadObjs, OnGetFtueSpBar, OnGetControlsObjs;
    static Event<> onJoySticEnableEvent;
    static Event<eTutorialControlState> OnPerformSpecial;
    static Event<> OnTapPerform;                       // the player has tapped to go on
    static Event<bool /*show*/> OnTapButtonShowEvent;  // the button for it
};
