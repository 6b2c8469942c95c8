#pragma once
#include "engine/base/Enum.h"
#include "engine/base/Event.h"

namespace engine {
class SceneObject;
}

// What a player of the card fight can ask for.
ENUM(eButton, RIGHT_SWIPE, TAP, MOVE_1, MOVE_2, MOVE_3, CHARGE, DUMMY_1, BLOCK, DASH_BACK, DASH_FORWARD,
     RIGHT_SWIPE_FAR, DASH_FORWARD_FAR, TAUNT, TAG, MAX)

// The bar of special moves. `PanelGameSpecial` derives from it.
struct PanelGameSpecialEvents {
    static Event<bool /*player*/, bool /*opponent*/> OnSpecialResetEvent;
    static Event<eButton, float /*seconds*/> OnSpecialReversalEvent;
    static Event<bool /*show*/, int /*side: 0 both, 1 player, 2 opponent*/> OnSpecialShowEvent;
    static Event<bool /*on*/, float /*seconds*/> OnToggleCinematicEvent;
    static Event<eButton, engine::SceneObject* /*its button*/> OnAttemptSpecialEvent, OnAttemptReversalEvent;
};
