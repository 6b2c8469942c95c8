#include <algorithm>

#include "core/AbilityTypes.h"
#include "core/CharacterTypes.h"
#include "engine/base/Random.h"
#include "engine/scene/Time.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/RobotInRing.h"
#include "robots/CharacterDetails.h"
#include "ui/events/FightSoundEvents.h"
#include "ui/events/TutorialEvents.h"

using Category = eAbilityCategoryType;
using Trigger = eAbilityTriggerType;

namespace {

constexpr int OtherSide(int playerNum) { return playerNum == 1 ? 2 : 1; }

void Raise(int playerNum, Trigger trigger, bool isOthers) {
    if (const auto* robot = RobotInRing::Of(playerNum))
        robot->ContenderRef()->CheckForAbilityTriggers(playerNum, trigger, isOthers, -1, false);
}

}  // namespace

void AbilityBase::Init(Contender* a_owner) {
    m_owner = a_owner;
    a_charRef = a_owner->robot.Get();
    StopAbility(false);
}

bool AbilityBase::IsResisted() const {
    if (isPowerAbility) return false;
    const auto* other = RobotInRing::Of(OtherSide(m_PlayerNum));
    return other && other->ContenderRef()->didAbilityResist(m_eAbilityType, m_PlayerNum);
}

void AbilityBase::CheckForAbilityTrigger(int playerNum) {
    m_PlayerNum = playerNum;
    if (TutorialEvents::IsInGuidedFight()) return;
    if (Random::Game.Range(0.0f, 100.0f) > Probability() + pityValue) {
        pityValue += m_probabilityLerped * pityValueMultiplier;
        return;
    }
    if (IsResisted()) return;
    bool isRenewed = m_eTriggerType != Trigger::LOW_HEALTH && m_eTriggerType != Trigger::FULL_ENERGY && !isPersistent &&
                     Duration() >= 0;
    if (!m_IsActive) StartAbility();
    else if (isRenewed) ReStartAbility();
    pityValue = 0;
}

void AbilityBase::StartAbility() {
    SetRandomVariables();
    if (m_eAbility == eCharacterAbility::NONE || m_eAbilityType == Category::NONE || IsResisted())
        return ResetRandomVariables();
    m_IsActive = true;
    m_IsHolding = false;
    m_Timer = Duration();
    ReportStart();
    RaiseFollowUps();
    CancelCountered();
    FightSoundEvents::OnPlayVO(std::string(NameOf(m_eAbilitySoundType)), m_eTriggerType == Trigger::PASSIVE ? 1 : 0);
    StunOpponent();
}

// Stuns the opponent if this ability is a stun. A random ability may have turned into one.
void AbilityBase::StunOpponent() const {
    auto* victim = m_eAbilityType == Category::STUN ? RobotInRing::Of(OtherSide(m_PlayerNum)) : nullptr;
    if (victim) victim->SetStunStateStunAnim(Duration());
}

void AbilityBase::ReportStart() {
    float seconds = Duration() == -1 ? notificationTimer : std::min(Duration(), notificationTimer);
    PanelGameNotificationEvents::OnUpdateAbilityEvent(GetAbilityPlayer(m_eAbilityType, m_PlayerNum),
                                                      a_charRef ? a_charRef->m_eNames : eCharacterNames::None, this,
                                                      seconds);
    PanelGamePlayerEvents::OnAbilityInitEvent(m_PlayerNum, this);
}

void AbilityBase::RaiseFollowUps() {
    if (m_eAbility == eCharacterAbility::ENERGY_GAIN_TAUNT || m_eAbility == eCharacterAbility::HEALTH_REGEN_SIGNATURE ||
        m_eAbility == eCharacterAbility::STUN_LOW_HEALTH || m_eTriggerType == Trigger::PASSIVE)
        return;
    int owner = m_PlayerNum, other = OtherSide(m_PlayerNum);
    bool isDebuff = GetIsDeBuff(), isBuff = GetIsBuff();
    Raise(owner, Trigger::ABILITY_ALL, false);
    Raise(other, Trigger::ABILITY_ALL, true);
    if (!isDebuff && !isBuff) return;
    Trigger kind = isDebuff ? Trigger::ABILITY_DEBUFF : Trigger::ABILITY_BUFF;
    Raise(owner, kind, false);
    Raise(other, kind, true);
}

void AbilityBase::CancelCountered() {
    int side = OtherSide(m_PlayerNum);
    const auto* other = RobotInRing::Of(side);
    if (!other) return;
    Contender& robot = *other->ContenderRef();
    switch (m_eAbilityType) {
        case Category::NO_REDUCE_DAMAGE:
            return robot.CancelSpecificAbility(side, Category::REDUCE_DAMAGE);
        case Category::NO_ENERGY_BLEED:
            robot.CancelSpecificAbility(side, Category::ENERGY_BLEED);
            return robot.CancelSpecificAbility(side, Category::ENERGY_STEAL);
        case Category::NO_HEALTH_BLEED:
            robot.CancelSpecificAbility(side, Category::HEALTH_BLEED);
            return robot.CancelSpecificAbility(side, Category::HEALTH_STEAL);
        case Category::NO_DEBUFFS:
            return robot.CancelDebuffAbilities(m_PlayerNum);
        case Category::NO_oBUFFS:
            return robot.CancelBuffAbilities(side);
        default:
            return;
    }
}

void AbilityBase::StartAbilityForced(int playerNum) {
    m_PlayerNum = playerNum;
    StartAbility();
}

void AbilityBase::ReStartAbility() {
    m_IsActive = true;
    m_IsHolding = false;
    m_Timer = Duration();
    ReportStart();
    StunOpponent();
}

void AbilityBase::Update() {
    bool isEndless = Duration() < 0;
    if (!m_IsActive || isEndless || isResting || (isPersistent && m_Timer < 0)) return;
    m_Timer -= Time::Delta();
    if (m_Timer > 0) return;
    if (isPersistent) {
        m_Timer = -1;
        PanelGamePlayerEvents::OnAbilityEndEvent(m_PlayerNum, m_eAbility, m_eAbilityType);
        return;
    }
    const auto* player = RobotInRing::Of(1);
    if (GetHoldDuringSpecial(m_eAbilityType) && player && player->IsInSpecialMoveSuccess()) m_IsHolding = true;
    else StopAbility(false);
}

void AbilityBase::StopAbility(bool forceEnd) {
    if (m_IsActive && forceEnd) PanelGamePlayerEvents::OnAbilityEndEvent(m_PlayerNum, m_eAbility, m_eAbilityType);
    m_IsActive = m_IsHolding = false;
    m_Timer = -1;
    ResetRandomVariables();
}
