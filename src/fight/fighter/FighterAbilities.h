#pragma once
#include "fight/fighter/FighterPart.h"

enum class eAbilityTriggerType : int;

class FighterAbilities : public FighterPart {
public:
    using FighterPart::FighterPart;

    // Tells the abilities of both robots what this robot has done.
    void RaiseTrigger(eAbilityTriggerType trigger);
    void checkAbilityStart();
    // Starts passive abilities, a power ability that begins with the fight and never ends, and the timers of those that
    // repeat.
    void StartLasting();
    void UpdateAbilities();
    void CheckForAbilityTriggersAtMoveEnd();
    void RaiseDue();    // for the end of a special move: raises the trigger ALL and the saved ones
    void RaiseSaved();  // raises BIG_DAMAGE and LOW_HEALTH if a hit has saved them

    // Whether a trigger for low health or for a big damage waits for the end of a special move or a hold.
    bool m_eSavedTriggerForHealth = false, m_eSavedTriggerForBigDamage = false;

private:
    bool abilityTimeInterval = false, powerAbilityTimeInterval = false;
    float abilityTimeIntervalTracker = 0, powerAbilityTimeIntervalTracker = 0;
};
