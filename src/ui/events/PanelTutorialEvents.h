#pragma once
#include <glm/vec3.hpp>
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

namespace engine {
class SceneObject;
}

// The face of the show's host beside a text.
ENUM(eTutorialTextType, HOST1_TALKING, HOST1_SMIRK, HOST1_ANGRY, HOST1_SERIOUS, HOST2_TALKING, HOST2_SMIRK,
     HOST2_SERIOUS)

// How the tutorial in the menu talks to the player.
struct PanelTutorialEvents {
    using TutorialTextCallback = Callback<>;
    static Event<bool /*enable*/, bool /*raised*/, bool /*instant*/> OnTutorialEnableEvent;
    static Event<float /*place*/, float /*height*/> OnTutorialHeightEvent;
    // Shows a hand that demonstrates what to do: "Default" taps and "Drag" drags. An empty text hides it.
    static Event<const std::string& /*anim*/, glm::vec3 /*pos*/, bool /*local*/> OnTutorialInputEvent;
    // Lifts a widget that the player should use above the dark background, or puts it back.
    static Event<engine::SceneObject*, bool /*set*/, bool /*highlight*/> OnTutorialWidgetEvent;
    static Event<bool /*hide*/, bool /*darken*/, bool /*instant*/> OnTutorialHideEvent;
    // Shows the texts of these localisation keys one after the other. With `block`, the player has to tap for the next
    // one. An empty list stops the current text, whose callback is then never called.
    static Event<const std::vector<std::string>&, bool /*block*/, TutorialTextCallback> OnTutorialTextEvent;
    static Event<eTutorialTextType> OnTutorialTextTypeEvent;
    static Event<bool> OnTutorialBlockEvent;
    static Event<bool> OnTutorialContinueEvent;
    static Event<> OnTutorialLeaveEvent;    // the player wants to do this lesson later
    static Event<bool> OnChangePanelDepth;  // true: shows the hand above popups
    static inline bool IsAside = false;     // the tutorial is hidden to make room for something else
};

// A task of the tutorial that the player has to do several times.
struct PanelTutorialProgressEvents {
    static Event<bool /*enable*/, bool /*instant*/> OnProgressEnableEvent;
    static Event<const std::string& /*title*/, int /*count*/, int /*max*/> OnProgressInitEvent;
    static Event<int /*count*/> OnProgressUpdateEvent;
};
