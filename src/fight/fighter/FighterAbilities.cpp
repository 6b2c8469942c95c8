#include "fight/fighter/FighterAbilities.h"

#include <utility>

#include "characters/CharacterDetails.h"
#include "config/GameVariables.h"
#include "engine/scene/Time.h"
#include "fight/fighter/AnimationController.h"
#include "fight/match/Fight.h"
#include "fight/match/GameStateMachine.h"

using Trigger = eAbilityTriggerType;

const Ref<AnimationController>& FighterPart::Other() const { return me.opponentAnimController; }

void FighterAbilities::RaiseTrigger(Trigger trigger) {
    me.m_CharacterDetailsRef->CheckForAbilityTriggers(me.playerNum, trigger, false, -1, false);
    Other()->m_CharacterDetailsRef->CheckForAbilityTriggers(Other()->playerNum, trigger, true, -1, false);
}

void FighterAbilities::checkAbilityStart() {
    CharacterDetails& robot = *me.m_CharacterDetailsRef;
    robot.CheckForAbilityTriggers(me.playerNum, eAbilityTriggerType::PASSIVE, false);
    robot.CheckForAbilityTriggers(me.playerNum, eAbilityTriggerType::START_MATCH, false);
    if (robot.m_CurrentHealthFactor <= GameVariables::Instance().AbilityVariables.ABILITY_START_LOWHEALTH_THRESHOLD)
        robot.CheckForAbilityTriggers(me.playerNum, eAbilityTriggerType::START_MATCH_LOWHEALTH, false);
    abilityTimeInterval = robot.getHasTimeIntervalAbility();
    powerAbilityTimeInterval = robot.getHasTimeIntervalPowerAbility();
    abilityTimeIntervalTracker = powerAbilityTimeIntervalTracker = 0;
}

void FighterAbilities::UpdateAbilities() {
    ZELTGameState fight = GameStateMachine::State;
    bool isRunning =
        fight == ZELTGameState::Init || fight == ZELTGameState::Fight_With_AI || fight == ZELTGameState::Special;
    bool isWaitingForTheEnd = !me.IsUserRobot() && me.IsAboutToDie();
    if (Fight::Current().stage == Fight::Stage::Opening || !isRunning || isWaitingForTheEnd) return;

    const ABILITY_VARIABLES& rules = GameVariables::Instance().AbilityVariables;
    if (abilityTimeInterval) {
        abilityTimeIntervalTracker += Time::Delta();
        if (abilityTimeIntervalTracker >= rules.ABILITY_TIME_INTERVAL) {
            me.m_CharacterDetailsRef->CheckForAbilityTriggers(me.playerNum, eAbilityTriggerType::TIME_INTERVAL, false);
            abilityTimeIntervalTracker = 0;
        }
    }
    if (powerAbilityTimeInterval) {
        powerAbilityTimeIntervalTracker += Time::Delta();
        if (powerAbilityTimeIntervalTracker >= rules.ABILITY_TIME_INTERVAL_POWER_TRIGGER) {
            me.m_CharacterDetailsRef->CheckForPowerTriggerTimeInterval();
            powerAbilityTimeIntervalTracker = 0;
        }
    }
    me.m_CharacterDetailsRef->AbilitiesUpdate(me.playerNum);
}

// Abilities that would have started during a special move start at its end.
void FighterAbilities::CheckForAbilityTriggersAtMoveEnd() {
    AnimationController* other = Other().Get();
    if (!me.IsInSpecialMoveSuccess() || !other) return;
    RaiseTrigger(Trigger::ALL);
    if (std::exchange(m_eSavedTriggerForCombo, false)) RaiseTrigger(Trigger::COMBO_NUMBER);
    if (std::exchange(m_eSavedTriggerForHealth, false)) other->abilities.RaiseTrigger(Trigger::LOW_HEALTH);
    if (std::exchange(m_eSavedTriggerForHit, false)) RaiseTrigger(Trigger::HIT_SUCCESS);
    if (std::exchange(m_eSavedTriggerForBigDamage, false)) RaiseTrigger(Trigger::BIG_DAMAGE);
}
