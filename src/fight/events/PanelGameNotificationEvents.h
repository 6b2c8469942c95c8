#pragma once
#include <string>

#include "engine/base/Event.h"

class AbilityBase;
enum class CharacterState : int;
enum class eAbilityCategoryType : int;
enum class eCharacterNames : int;
enum class eRobotType : int;

// Short notices of a fight. `PanelGameNotification` derives from it. Sides are player numbers: 1 the player, 2 the
// opponent.
struct PanelGameNotificationEvents {
    static Event<int /*side*/, eCharacterNames /*owner*/, AbilityBase*, float /*seconds*/> OnUpdateAbilityEvent;
    static Event<int /*side*/, eAbilityCategoryType> OnRemoveAbilityEvent;
    static Event<int /*player's combo*/, int /*opponent's*/> OnUpdateComboEvent;
    static Event<int /*side*/, int /*change of health*/, bool /*critical*/, bool /*running total*/> OnUpdateDamageEvent;
    static Event<int /*side*/, int /*change of health*/> OnHealthTickEvent;                // of a bleeding or a repair
    static Event<int /*side*/, const std::string& /*word*/, bool /*danger*/> OnWordEvent;  // beside that robot
    static Event<int /*side*/, float /*seconds*/> OnOpenEvent;  // that robot stands open: who strikes now hits
    static Event<int /*side*/, const std::string& /*word*/, float /*seconds*/> OnAdviceEvent;  // what works against it
    static Event<int /*side*/> OnWordOverEvent;  // what was said beside it is no longer true
    static Event<int /*side*/, const std::string& /*text*/, float /*seconds*/> OnUpdateActionEvent;
    static Event<int /*side*/, const std::string& /*text*/, float /*seconds*/> OnUpdateMoveEvent;
    static Event<const std::string& /*text*/, float /*seconds*/> OnSlideDownEvent;  // from above, one after another
    // What has ended the fight: alone in the middle of the screen, until the notices are reset.
    static Event<const std::string& /*word*/> OnLastWordEvent;
    static Event<> OnUpdateResetEvent;
    static Event<> OnSceneBeginsEvent;  // what was told of the blows before it is over
    static Event<bool /*on*/, float /*seconds*/> OnToggleCinematicEvent;
    static Event<CharacterState, eRobotType, bool /*begins*/> OnSpecialPerform;
};
