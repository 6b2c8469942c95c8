#pragma once
#include "fight/fighter/FighterPart.h"

enum class eAbilityTriggerType : int;

// When the abilities of a fighter and of its opponent start.
class FighterAbilities : public FighterPart {
public:
    using FighterPart::FighterPart;

    // The same event for both: this fighter did it, to its opponent it was done.
    void RaiseTrigger(eAbilityTriggerType trigger);
    void checkAbilityStart();  // with the fight
    void StartLasting();       // those that it always has, and those that come again and again
    void UpdateAbilities();    // in each step
    void CheckForAbilityTriggersAtMoveEnd();
    void RaiseDue();    // at the end of a special move
    void RaiseSaved();  // only what its hits would have started

    // These wait for the end of a special move, or of a hold.
    bool m_eSavedTriggerForHealth = false, m_eSavedTriggerForBigDamage = false;

private:
    bool abilityTimeInterval = false, powerAbilityTimeInterval = false;
    float abilityTimeIntervalTracker = 0, powerAbilityTimeIntervalTracker = 0;
};
