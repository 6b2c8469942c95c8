#pragma once
#include <string>

#include "engine/base/Event.h"

class AbilityBase;
enum class CharacterState : int;
enum class eAbilityCategoryType : int;
enum class eCharacterNames : int;
enum class eRobotType : int;

// Short messages during a fight. A side is a player number: 1 for the player, 2 for the opponent.
struct PanelGameNotificationEvents {
    static inline Event<int /*side*/, eCharacterNames /*owner*/, AbilityBase*, float /*seconds*/> OnUpdateAbilityEvent;
    static inline Event<int /*side*/, eAbilityCategoryType> OnRemoveAbilityEvent;
    static inline Event<int /*player's combo*/, int /*opponent's*/> OnUpdateComboEvent;
    static inline Event<int /*side*/, int /*change of health*/, bool /*critical*/, bool /*running total*/>
        OnUpdateDamageEvent;
    // Health lost by bleeding, or regained.
    static inline Event<int /*side*/, int /*change of health*/> OnHealthTickEvent;
    // Shows a word beside the robot of this side.
    static inline Event<int /*side*/, const std::string& /*word*/, bool /*danger*/> OnWordEvent;
    static inline Event<int /*side*/, const std::string& /*word*/> OnAlarmEvent;  // asks the player to react at once
    // The robot of this side can't guard for some seconds.
    static inline Event<int /*side*/, float /*seconds*/> OnOpenEvent;
    static inline Event<int /*side*/, const std::string& /*word*/, float /*seconds*/>
        OnAdviceEvent;                                  // tells the player what works against the robot of this side
    static inline Event<int /*side*/> OnWordOverEvent;  // the message beside the robot of this side no longer applies
    static inline Event<int /*side*/, const std::string& /*text*/, float /*seconds*/> OnUpdateActionEvent;
    static inline Event<int /*side*/, const std::string& /*text*/, float /*seconds*/> OnUpdateMoveEvent;
    static inline Event<const std::string& /*text*/, float /*seconds*/>
        OnSlideDownEvent;  // slides in from above; several are shown one after another
    // Says what decided the fight or the round. It is shown alone until OnUpdateResetEvent.
    static inline Event<const std::string& /*word*/> OnLastWordEvent;
    static inline Event<> OnUpdateResetEvent;
    static inline Event<> OnSceneBeginsEvent;  // messages about earlier attacks disappear
    static inline Event<bool /*on*/, float /*seconds*/> OnToggleCinematicEvent;
    static inline Event<CharacterState, eRobotType, bool /*begins*/> OnSpecialPerform;
};
