#pragma once
#include "fight/fighter/FighterPart.h"

enum class eAbilityTriggerType : int;

class FighterAbilities : public FighterPart {
public:
    using FighterPart::FighterPart;

    // Tells the abilities of both robots what this robot has done.
    void RaiseTrigger(eAbilityTriggerType trigger);
    void checkAbilityStart();
    // Starts the abilities that are passive or last the whole fight, and the timers of those that repeat.
    void StartLasting();
    void UpdateAbilities();
    void CheckForAbilityTriggersAtMoveEnd();
    void RaiseDue();    // raises all triggers that are due at the end of a special move
    void RaiseSaved();  // raises only what the hits of a special move or a hold have triggered

    // Whether a trigger for low health or for a big damage waits for the end of a special move or a hold.
    bool m_eSavedTriggerForHealth = false, m_eSavedTriggerForBigDamage = false;

private:
    bool abilityTimeInterval = false, powerAbilityTimeInterval = false;
    float abilityTimeIntervalTracker = 0, powerAbilityTimeIntervalTracker = 0;
};
