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
    static inline Event<int /*side*/, eCharacterNames /*owner*/, AbilityBase*, float /*seconds*/> OnUpdateAbilityEvent;
    static inline Event<int /*side*/, eAbilityCategoryType> OnRemoveAbilityEvent;
    static inline Event<int /*player's combo*/, int /*opponent's*/> OnUpdateComboEvent;
    static inline Event<int /*side*/, int /*change of health*/, bool /*critical*/, bool /*running total*/>
        OnUpdateDamageEvent;
    static inline Event<int /*side*/, int /*change of health*/> OnHealthTickEvent;  // of a bleeding or a repair
    static inline Event<int /*side*/, const std::string& /*word*/, bool /*danger*/> OnWordEvent;  // beside that robot
    static inline Event<int /*side*/, const std::string& /*word*/> OnAlarmEvent;  // it wants an answer at once
    static inline Event<int /*side*/, float /*seconds*/> OnOpenEvent;  // that robot stands open: who strikes now hits
    static inline Event<int /*side*/, const std::string& /*word*/, float /*seconds*/>
        OnAdviceEvent;                                  // what works against it
    static inline Event<int /*side*/> OnWordOverEvent;  // what was said beside it is no longer true
    static inline Event<int /*side*/, const std::string& /*text*/, float /*seconds*/> OnUpdateActionEvent;
    static inline Event<int /*side*/, const std::string& /*text*/, float /*seconds*/> OnUpdateMoveEvent;
    static inline Event<const std::string& /*text*/, float /*seconds*/>
        OnSlideDownEvent;  // from above, one after another
    // What has ended the fight: alone in the middle of the screen, until the notices are reset.
    static inline Event<const std::string& /*word*/> OnLastWordEvent;
    static inline Event<> OnUpdateResetEvent;
    static inline Event<> OnSceneBeginsEvent;  // what was told of the blows before it is over
    static inline Event<bool /*on*/, float /*seconds*/> OnToggleCinematicEvent;
    static inline Event<CharacterState, eRobotType, bool /*begins*/> OnSpecialPerform;
};
