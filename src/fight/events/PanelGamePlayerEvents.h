#pragma once
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class AbilityBase;
class CharacterDetails;
enum class eAbilityCategoryType : int;
enum class eCharacterAbility : int;
enum class eSP_LEVEL : int;

// What the fight tells the display of both sides' health, gauges and abilities. `PanelGamePlayer` derives from it.
// A side is true for the player's, or its player number: 1 the player, 2 the opponent.
struct PanelGamePlayerEvents {
    static Event<bool /*show*/, bool /*show pause*/> OnEnableHudEvent;
    static Event<bool /*side*/, Ptr<CharacterDetails>, float /*share*/, float /*health*/> OnHealthInitEvent;
    static Event<bool /*side*/, int /*damage*/, float /*share*/, float /*health*/> OnHealthDamageEvent;
    static Event<bool /*side*/, bool /*level 2 locked*/, bool /*level 3 locked*/, float /*points*/>
        OnBattleMeterInitEvent;
    static Event<bool /*side*/, float /*share*/> OnUpdateBattleMeterEvent;
    static Event<bool /*side*/, int /*level: 0 to 2, -1 none*/> OnSpUpdateEvent;
    static Event<bool /*side*/, float /*share*/> OnUpdateDodgeMeterEvent;
    static Event<bool /*side*/, int /*index*/> OnTagCharacterEvent;
    static Event<bool /*side*/, int /*in*/, int /*out*/> OnTagCharacterEvent3v3;
    static Event<int /*player*/, AbilityBase*> OnAbilityInitEvent;
    static Event<int /*player*/, eCharacterAbility, eAbilityCategoryType> OnAbilityEndEvent;
    static Event<int /*player*/> OnAbilityRefreshEvent;
    static Event<int /*player*/, eCharacterAbility, eAbilityCategoryType, int /*count*/> OnAbilityPowerEvent;
    static Event<float /*share of full health*/, bool /*dead*/> OnLadderDamageEvent;
    static Event<bool /*enable*/> OnLadderResetEvent;
    static Event<bool /*side*/, float /*multiplier*/> OnPinAdjustMultiplier;
    static Event<bool /*on*/, float /*seconds*/> OnToggleCinematicEvent;
    static Event<> onStartShowTimerEvent;
    static Event<float /*seconds left*/> OnTimerEvent;  // of a match that has a clock of its own
    static Event<bool /*side*/> OnAttemptTagEvent;
    static Event<bool /*out*/> OnTagTransitionEvent;
    static Event<> OnTagBattelGuge;
    static Event<bool /*side*/, float /*share*/, eSP_LEVEL /*highest unlocked*/> OnTagBattelGuageMeter;
    static Event<> OnResetAllAbilitiesEvent;
};
