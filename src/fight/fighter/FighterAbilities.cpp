#include "fight/fighter/FighterAbilities.h"

#include <utility>

#include "config/GameVariables.h"
#include "core/AbilityTypes.h"
#include "core/CharacterTypes.h"
#include "engine/scene/Time.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/GameStateMachine.h"
#include "robots/CharacterDetails.h"

using Trigger = eAbilityTriggerType;

Ref<AnimationController> FighterPart::Other() const { return me.Opponent(); }

void FighterAbilities::RaiseTrigger(Trigger trigger) {
    me.m_ContenderRef->CheckForAbilityTriggers(me.playerNum, trigger, false, -1, false);
    Other()->m_ContenderRef->CheckForAbilityTriggers(Other()->playerNum, trigger, true, -1, false);
}

// The triggers for abilities that need an opponent of this robot's rarity, class or show.
static std::vector<Trigger> TriggersOf(const CharacterDetails& robot) {
    std::vector<Trigger> triggers;
    switch (robot.m_characterRarity) {
        case eRarity::STAR_1:
        case eRarity::STAR_2:
        case eRarity::STAR_3:
        case eRarity::STAR_4:
            triggers.push_back(Trigger(Number(Trigger::START_1STAR) + Number(robot.m_characterRarity)));
            break;
        case eRarity::STAR_5:
            triggers.push_back(Trigger::START_5STAR);
            break;
        case eRarity::HERO:
            triggers.push_back(Trigger::START_TTL);
            break;
        default:
            break;
    }
    if (robot.m_characterColors != eCharacterColors::TRANSPERENT && robot.m_characterColors != eCharacterColors::MAX)
        triggers.push_back(Trigger(Number(Trigger::START_ZADUZOD) + Number(robot.m_characterColors) -
                                   Number(eCharacterColors::ZADUZOD)));
    constexpr Trigger shows[] = {Trigger::START_SHOW_1, Trigger::START_SHOW_2, Trigger::START_SHOW_3,
                                 Trigger::START_SHOW_1};
    if (auto show = std::size_t(robot.m_ShowType); show < std::size(shows)) triggers.push_back(shows[show]);
    return triggers;
}

void FighterAbilities::checkAbilityStart() {
    Contender& robot = *me.m_ContenderRef;
    StartLasting();
    robot.CheckForAbilityTriggers(me.playerNum, eAbilityTriggerType::START_MATCH, false);
    if (robot.robot->HealthFactor() <= GameVariables::Instance().AbilityVariables.ABILITY_START_LOWHEALTH_THRESHOLD)
        robot.CheckForAbilityTriggers(me.playerNum, eAbilityTriggerType::START_MATCH_LOWHEALTH, false);
    if (AnimationController* other = Other().Get())
        for (Trigger trigger : TriggersOf(*robot.robot))
            other->m_ContenderRef->CheckForAbilityTriggers(other->playerNum, trigger, true);
}

void FighterAbilities::StartLasting() {
    Contender& robot = *me.m_ContenderRef;
    robot.CheckForAbilityTriggers(me.playerNum, eAbilityTriggerType::PASSIVE, false);
    if (auto own = robot.GetAbilityByKey(robot.robot->m_SignatureAbility.abilityName);
        own && own->m_eTriggerType == Trigger::START_MATCH && own->Duration() < 0)
        own->CheckForAbilityTrigger(me.playerNum);
    abilityTimeInterval = robot.getHasTimeIntervalAbility();
    powerAbilityTimeInterval = robot.getHasTimeIntervalPowerAbility();
    abilityTimeIntervalTracker = powerAbilityTimeIntervalTracker = 0;
}

void FighterAbilities::UpdateAbilities() {
    ZELTGameState fight = GameStateMachine::State;
    bool isRunning =
        fight == ZELTGameState::Init || fight == ZELTGameState::Fight_With_AI || fight == ZELTGameState::Special;
    // In ring fights, a robot without health fights on, so its abilities go on as well.
    bool isWaitingForTheEnd = me.IsEnabled() && !me.IsUserRobot() && me.IsAboutToDie();
    if (Fight::Current().stage == Fight::Stage::Opening || !isRunning || isWaitingForTheEnd) return;

    const ABILITY_VARIABLES& rules = GameVariables::Instance().AbilityVariables;
    if (abilityTimeInterval) {
        abilityTimeIntervalTracker += Time::Delta();
        if (abilityTimeIntervalTracker >= rules.ABILITY_TIME_INTERVAL) {
            me.m_ContenderRef->CheckForAbilityTriggers(me.playerNum, eAbilityTriggerType::TIME_INTERVAL, false);
            abilityTimeIntervalTracker = 0;
        }
    }
    if (powerAbilityTimeInterval) {
        powerAbilityTimeIntervalTracker += Time::Delta();
        if (powerAbilityTimeIntervalTracker >= rules.ABILITY_TIME_INTERVAL_POWER_TRIGGER) {
            me.m_ContenderRef->CheckForPowerTriggerTimeInterval();
            powerAbilityTimeIntervalTracker = 0;
        }
    }
    me.m_ContenderRef->AbilitiesUpdate(me.playerNum);
}

void FighterAbilities::CheckForAbilityTriggersAtMoveEnd() {
    if (me.IsInSpecialMoveSuccess()) RaiseDue();
}

void FighterAbilities::RaiseDue() {
    if (!Other()) return;
    RaiseTrigger(Trigger::ALL);
    RaiseSaved();
}

void FighterAbilities::RaiseSaved() {
    if (std::exchange(m_eSavedTriggerForBigDamage, false)) RaiseTrigger(Trigger::BIG_DAMAGE);
    // Checks the health again, because a team mate may have replaced the victim since.
    if (std::exchange(m_eSavedTriggerForHealth, false) && Other()->m_HealthManager->IsWeak())
        Other()->abilities.RaiseTrigger(Trigger::LOW_HEALTH);
}
