#pragma once
#include "engine/base/Fields.h"

enum class eAbilityPowerTriggerType : int;
enum class eAbilityTriggerType : int;
enum class eCharacterAbility : int;
enum class eMyButton : int;

struct SharedAbility {
    eCharacterAbility abilityName{};
    eAbilityTriggerType abilityTrigger{};
    bool onOppSuccess = false;  // triggered when the opponent does what the trigger says
    eAbilityPowerTriggerType abilityPowerTrigger{};
    eAbilityTriggerType abilityPowerSpecificTrigger{};
    FIELDS(abilityName, abilityTrigger, onOppSuccess, abilityPowerTrigger, abilityPowerSpecificTrigger)
};

struct SignatureMoveAbility {
    eCharacterAbility abilityName{};
    eMyButton abilityMove{};
    bool triggerAtStart = false;  // true: begins with the move; false: when the move has landed
    FIELDS(abilityName, abilityMove, triggerAtStart)
};
