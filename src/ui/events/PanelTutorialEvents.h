#pragma once
#include <glm/vec3.hpp>
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

namespace engine {
class SceneObject;
}

// The host's face beside a text.
ENUM(eTutorialTextType, HOST1_TALKING, HOST1_SMIRK, HOST1_ANGRY, HOST1_SERIOUS, HOST2_TALKING, HOST2_SMIRK,
     HOST2_SERIOUS)

// How the menu's tutorial talks to the player. `PanelTutorial` derives from it.
struct PanelTutorialEvents {
    using TutorialTextCallback = Callback<>;
    static Event<bool /*enable*/, bool /*raised*/, bool /*instant*/> OnTutorialEnableEvent;
    static Event<float /*place*/, float /*height*/> OnTutorialHeightEvent;  // of a lower text box, away from the edge
    // A hand that shows what to do: "Default" taps, "Drag" drags, empty goes away.
    static Event<const std::string& /*anim*/, glm::vec3 /*pos*/, bool /*local*/> OnTutorialInputEvent;
    // Lifts a widget that the player is to use above the darkness, and puts it back.
    static Event<engine::SceneObject*, bool /*set*/, bool /*highlight*/> OnTutorialWidgetEvent;
    static Event<bool /*hide*/, bool /*darken*/, bool /*instant*/> OnTutorialHideEvent;
    // Localisation keys, one after the other. block: the player taps to go on, and can touch nothing else. No keys
    // stop the text that runs; its callback is then never called.
    static Event<const std::vector<std::string>&, bool /*block*/, TutorialTextCallback> OnTutorialTextEvent;
    static Event<eTutorialTextType> OnTutorialTextTypeEvent;
    static Event<bool> OnTutorialBlockEvent;
    static Event<bool> OnTutorialContinueEvent;  // whether "tap to go on" is shown
    static Event<> OnTutorialLeaveEvent;         // the player wants to learn this later
    static Event<bool> OnChangePanelDepth;       // the hand above popups
    static inline bool IsAside = false;          // it has made room for something that he may use, or look at
};

// A task that is to be done several times.
struct PanelTutorialProgressEvents {
    static Event<bool /*enable*/, bool /*instant*/> OnProgressEnableEvent;
    static Event<const std::string& /*title*/, int /*count*/, int /*max*/> OnProgressInitEvent;
    static Event<int /*count*/> OnProgressUpdateEvent;
};
