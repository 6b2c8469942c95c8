#pragma once
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class AbilityBase;
class CharacterDetails;
enum class eAbilityCategoryType : int;
enum class eCharacterAbility : int;
enum class eSP_LEVEL : int;

// Where a side is a bool, it is true for the player. As a player number, it is 1 for the player and 2 for the opponent.
struct PanelGamePlayerEvents {
    static inline Event<bool /*show*/, bool /*show pause*/> OnEnableHudEvent;
    static inline Event<bool /*side*/, Ptr<CharacterDetails>, float /*share*/, float /*health*/> OnHealthInitEvent;
    static inline Event<bool /*side*/, int /*damage*/, float /*share*/, float /*health*/> OnHealthDamageEvent;
    static inline Event<bool /*side*/, bool /*level 2 locked*/, bool /*level 3 locked*/, float /*points*/>
        OnBattleMeterInitEvent;
    static inline Event<bool /*side*/, float /*share*/> OnUpdateBattleMeterEvent;
    static inline Event<bool /*side*/, int /*level: 0 to 2, -1 none*/> OnSpUpdateEvent;
    static inline Event<bool /*side*/, float /*share*/> OnUpdateDodgeMeterEvent;
    static inline Event<bool /*side*/, int /*robot that comes in*/, int /*robot that leaves*/> OnTagCharacterEvent3v3;
    static inline Event<int /*player*/, AbilityBase*> OnAbilityInitEvent;
    static inline Event<int /*player*/, eCharacterAbility, eAbilityCategoryType> OnAbilityEndEvent;
    static inline Event<int /*player*/> OnAbilityRefreshEvent;
    static inline Event<int /*player*/, eCharacterAbility, eAbilityCategoryType, int /*count*/> OnAbilityPowerEvent;
    static inline Event<float /*share of full health*/, bool /*dead*/> OnLadderDamageEvent;
    static inline Event<bool /*enable*/> OnLadderResetEvent;
    static inline Event<bool /*side*/, float /*multiplier*/> OnPinAdjustMultiplier;
    static inline Event<bool /*on*/, float /*seconds*/> OnToggleCinematicEvent;
    static inline Event<> onStartShowTimerEvent;
    static inline Event<float /*seconds left*/> OnTimerEvent;  // for matches with a time limit
    static inline Event<bool /*side*/> OnAttemptTagEvent;
    static inline Event<bool /*side*/, float /*share*/, eSP_LEVEL /*highest unlocked*/> OnTagBattelGuageMeter;
    static inline Event<> OnResetAllAbilitiesEvent;
};
