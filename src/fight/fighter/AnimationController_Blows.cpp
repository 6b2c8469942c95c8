#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "characters/CharacterDetails.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "fight/ai/NewAIController.h"
#include "fight/events/FightSoundEvents.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/CollisionController.h"
#include "fight/fighter/GuidedFight.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/RobotCategory.h"
#include "fight/fighter/RobotConfig.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightRules.h"
#include "fight/tag/ZELTTagManager.h"

using Trigger = eAbilityTriggerType;
using Notice = PanelGameNotificationEvents;

namespace {
constexpr float BlockedStopShare = 0.6f, CounterStopShare = 1.35f;
constexpr int MostHitsInARow = 3;  // the last of them throws the victim out of reach
constexpr float FlowDelay = 0.01f, ThrownFurther = 3, LostInARow = 0.25f;  // each of them does less damage
}  // namespace

void AnimationController::RaiseTrigger(AnimationController& owner, AnimationController& other, Trigger trigger) {
    owner.m_CharacterDetailsRef->CheckForAbilityTriggers(owner.playerNum, trigger, false, -1, false);
    other.m_CharacterDetailsRef->CheckForAbilityTriggers(other.playerNum, trigger, true, -1, false);
}

// --- Distance

Range::Is AnimationController::CurrentRange() const {
    return robotCategory ? robotCategory->GetRange(dist_between) : Range::Is::Out;
}
bool AnimationController::AttackWillHit() const {
    return robotCategory && robotCategory->IsMoveInRange(state, dist_before_state_change);
}
bool AnimationController::CanPerformSpecial(CharacterState special) const {
    const AnimationInfo* info = Info(special);
    return info && dist_between <= info->hitRange;
}
bool AnimationController::IsOpponentInRange(CharacterState attack) const {
    if (States::IsSpecial(attack)) return CanPerformSpecial(attack);
    return robotCategory && robotCategory->WillMoveConnect(attack, dist_between);
}
bool AnimationController::IsOpponentSufficientlyAligned() {
    constexpr float MaxAngleAllowed = 40;
    glm::vec3 line = opponent->transform.Position() - transform().Position();
    float length = glm::length(line);
    float share = length > 0 ? glm::dot(transform().Forward(), line) / length : 1;
    angle_between = glm::degrees(std::acos(std::clamp(share, -1.0f, 1.0f)));
    return angle_between < MaxAngleAllowed || IsInSpecialMoveSuccess() || IsInSpecialMoveReaction();
}

// --- The moment of the hit. Of two blows in one step the one that was due earlier lands first and may stop the other;
// when both were due at once, both land.

bool AnimationController::HasReachedHitFrame() const {
    if (!mechanimanimState || States::IsStaged(state) || IsInSpecialMoveBlockReaction()) return false;
    float now = myMoveSet->GetCurrentAnimationTime(), hit = HitFrameTime();
    bool isFirstStep = prevFrameRenderAnimTime == 0;
    return now > prevFrameRenderAnimTime && now >= hit && (hit > prevFrameRenderAnimTime || isFirstStep);
}

void AnimationController::ExchangeBlows(AnimationController& first, AnimationController& second) {
    auto lateness = [](const AnimationController& fighter) {
        bool isDue = fighter.IsInOffense() && fighter.CanStrike() && fighter.HasReachedHitFrame();
        return isDue ? fighter.myMoveSet->GetCurrentAnimationTime() - fighter.HitFrameTime() : -1;
    };
    float one = lateness(first), two = lateness(second);
    if (one >= 0 && std::abs(one - two) < 1e-5f) {
        first.strikingState = first.state, second.strikingState = second.state;
        bool isFirstInReach = first.IsBlowInReach(), isSecondInReach = second.IsBlowInReach();
        first.DealBlow(isFirstInReach);
        second.DealBlow(isSecondInReach);
        first.strikingState = second.strikingState = CharacterState::None;
        return;
    }
    for (AnimationController* fighter : {one >= two ? &first : &second, one >= two ? &second : &first})
        if (fighter->CanStrike()) fighter->CheckForHitFrame();
}

void AnimationController::CheckForHitFrame() {
    if (HasReachedHitFrame()) {
        strikingState = state;
        DealBlow(IsBlowInReach());
        strikingState = CharacterState::None;
    } else {
        prevFrameRenderAnimTime = animTime = myMoveSet->GetCurrentAnimationTime();
    }
}

bool AnimationController::IsBlowInReach() {
    return opponentCollisionController && IsOpponentInRange(state) && IsOpponentSufficientlyAligned();
}

void AnimationController::DealBlow(bool isInReach) {
    bool isStillStriking = state == strikingState;
    bool isCounter = opponentAnimController && opponentAnimController->IsInHPAttack();
    if (isInReach && opponentCollisionController->CollisionDetection()) LandHit(isCounter);
    if (observer) observer->OnHitFrame(this);
    if (opponentAnimController && !opponentAnimController->IsInAttackReaction()) ReportMiss(*opponentAnimController);
    // A robot that was hit meanwhile has begun another clip.
    if (isStillStriking && state == strikingState)
        prevFrameRenderAnimTime = animTime = myMoveSet->GetCurrentAnimationTime();
}

void AnimationController::ReportMiss(AnimationController& other) {
    CharacterState blow = BlowState();
    if (States::IsLightAttack(blow)) RaiseTrigger(*this, other, Trigger::LIGHT_ATTACK_MISS);
    if (States::IsHeavyAttack(blow)) RaiseTrigger(*this, other, Trigger::HEAVY_ATTACK_MISS);
    if (blow == CharacterState::RightPunch) RaiseTrigger(*this, other, Trigger::CROSS_MISS);
    if (blow == CharacterState::LeftPunch) RaiseTrigger(*this, other, Trigger::JAB_MISS);
}

// Nothing moves for a moment: that is a blow's weight.
void AnimationController::StopInBlow(float seconds) {
    for (AnimationController* fighter : {this, opponentAnimController.Get()})
        if (fighter) fighter->hitStop = seconds, fighter->bufferFlushTime += seconds;
}

// To stop a heavy blow is worth a longer look.
void AnimationController::LandHit(bool isCounter) {
    AnimationController& victim = *opponentAnimController;
    if (const AnimationInfo* blow = Info(BlowState()))
        StopInBlow(blow->hitStopTime * (victim.IsInBlockReaction() ? BlockedStopShare
                                        : isCounter                ? CounterStopShare
                                                                   : 1));
    victim.myMoveSet->clips.Advance(1e-4f);  // the blow is heard and seen before all stands still
    CheckHitSuccess();
    if (!victim.IsInBlockReaction()) CountCombo();
    victim.ShowIfBeaten();
    hasLanded = state == BlowState() && victim.IsInAttackReaction();
    if (IsUserRobot()) {
        victim.T2T_Hands_Up_CurrentHitCounter = 0;
        ++NoOfSucessfullHit;
    }
    m_eCharacterMoveSequenceList.push_back(BlowState());
    if (int(m_eCharacterMoveSequenceList.size()) >= GameVariables::Instance().m_GameVOData.T2T_Combo_count)
        PlayCommentry(eCommentryTriggerConditions::T2T_Combo);
    RaiseTrigger(*this, victim, Trigger::HIT_SUCCESS);
}

// The AI lands only so many hits in a run before it pauses.
void AnimationController::CheckHitSuccess() {
    if (!States::IsOffensive(BlowState()) || opponentAnimController->IsInBlock()) return;
    if (state == BlowState())
        dashBackRate = std::min(dashBackRate, 0.0f);  // it goes on; hit itself, it still gives way
    if (++hitSuccessCount >= maxHitSuccess) hitSuccessSince = 0;
}

void AnimationController::CountCombo() {
    AnimationController& victim = *opponentAnimController;
    victim.comboCounter = 0;
    ++comboCounter;
    const AnimationController &player = IsUserRobot() ? *this : victim, &other = IsUserRobot() ? victim : *this;
    Notice::OnUpdateComboEvent(player.comboCounter, other.comboCounter);
    if (comboCounter % 10 == 0) RaiseTrigger(*this, victim, Trigger::COMBO_NUMBER);
    if (!IsUserRobot()) {
        PlayCommentry(eCommentryTriggerConditions::T2T_Hands_Up);
        victim.m_eT2TWeakNessCharacterMoveSequenceList.clear();
        return;
    }
    if (GuidedFight::IsSecond()) PlayCommentry(eCommentryTriggerConditions::T2T_FTUE_COMBO_SUCESS);
    PlayCommentry(eCommentryTriggerConditions::T2T_Weakness);
}

void AnimationController::IncrementMyComboCount() {
    if (comboCounter < MaxComboMoves) ++comboCounter;
    if (opponentAnimController) opponentAnimController->comboCounter = 0;
}
void AnimationController::CheckForComboHit() const {
    if (comboCounter >= 2)
        Notice::OnUpdateComboEvent(IsUserRobot() ? comboCounter : 0, IsUserRobot() ? 0 : comboCounter);
}

// --- What a blow costs the one who takes it

void AnimationController::UpdateHealthAndBGWhenReactionSet() {
    if (!opponentAnimController) return;
    if (IsInReaction()) FeelBlow(*opponentAnimController);
    if (IsInBlockReaction()) TakeBlocked(*opponentAnimController);
    else if (IsInAttackReaction()) TakeHit(*opponentAnimController);
}

// Slow blows are felt as much longer as they take.
void AnimationController::FeelBlow(const AnimationController& attacker) {
    dashBackRate *= attacker.Feel().Push / Feel().Weight;
    const AnimationInfo* blow = attacker.Info(attacker.BlowState());
    mechanimanimState->speed = mechanimanimState->baseSpeed * (blow ? blow->animSpeed : 1);
}

void AnimationController::TakeBlow(float damage, bool isBlocked) {
    const AnimationController& attacker = *opponentAnimController;
    m_fDamageVal = damage * attacker.m_CharacterDetailsRef->EnhancementOfBlow(attacker.BlowState());
    m_HealthManager->DamageMe(m_fDamageVal, isBlocked, true, false);
}

void AnimationController::TakeBlocked(AnimationController& attacker) {
    attacker.UpdateBGPNormal();
    if (const AnimationInfo* blow = attacker.Info(attacker.BlowState())) TakeBlow(blow->blockDamageVal, true);
    RaiseTrigger(*this, attacker, Trigger::BLOCK_SUCCESS);
    RaiseTrigger(*this, attacker, Trigger::ALL);
    FlawLessVictory = false;
    PlayCommentry(eCommentryTriggerConditions::ActionBlocked);
}

bool AnimationController::MayFlowOn() const {
    return hasLanded && IsInLPAttack() && !IsStoppedByBlow() && opponentAnimController->hitsInARow < MostHitsInARow &&
           myMoveSet->GetCurrentAnimationTime() >= HitFrameTime() + FlowDelay;
}

void AnimationController::TakeHit(AnimationController& attacker) {
    if (++hitsInARow == MostHitsInARow) dashBackRate *= ThrownFurther;
    PerfectKO = FlawLessVictory = false;
    attacker.UpdateBGPNormal();
    CharacterState blow = attacker.BlowState();
    float share = 1 - LostInARow * float(std::min(hitsInARow, MostHitsInARow) - 1);
    if (const AnimationInfo* info = attacker.Info(blow)) TakeBlow(info->damageVal * share, false);
    if (States::IsOffensive(blow)) {
        RaiseTrigger(attacker, *this,
                     States::IsLightAttack(blow) ? Trigger::LIGHT_ATTACK_SUCCESS : Trigger::HEAVY_ATTACK_SUCCESS);
        RaiseTrigger(attacker, *this, Trigger::TAP_SWIPE_SUCCESS);
    }
    if (blow == CharacterState::RightPunch) RaiseTrigger(attacker, *this, Trigger::CROSS_SUCCESS);
    if (blow == CharacterState::LeftPunch) RaiseTrigger(attacker, *this, Trigger::JAB_SUCCESS);
    if (!std::exchange(m_isFirstHitDone, true)) AnnounceFirstHit();
}

void AnimationController::AnnounceFirstHit() {
    Notice::OnUpdateMoveEvent(IsUserRobot() ? 2 : 1, Localize("first_attack_text"), 2);
    if (!IsUserRobot() && !GuidedFight::IsSecond()) PlayCommentry(eCommentryTriggerConditions::First_Attack);
}

void AnimationController::UpdateBGPNormal() {
    const AnimationInfo* blow = Info(BlowState());
    if (!blow || !States::IsOffensive(BlowState())) return;
    if (opponentAnimController->IsInBlockReaction())
        battleGauge->IncreamentBattleGaugeOnOpponentBlockingAttack(blow->bgp);
    else battleGauge->IncreamentBattleGaugeOnAttack(blow->bgp);
}

// Hit in the middle of its own attack.
void AnimationController::BeCountered(CharacterState reaction) {
    bool isBySpecial = States::IsSpecialReaction(reaction);
    Notice::OnUpdateMoveEvent(IsUserRobot() ? 2 : 1,
                              Localize(isBySpecial ? "special_counter_hit_text" : "counter_hit_text"), 2);
    if (isBySpecial) {
        if (IsInHPAttack() || IsInLPFarAttack()) PlayCommentry(eCommentryTriggerConditions::T2T_Out_of_Nowhere);
        return;
    }
    if (opponentAnimController)
        RaiseTrigger(*opponentAnimController, *this,
                     IsInHPAttack() ? Trigger::HEAVY_COUNTER_HIT : Trigger::LIGHT_COUNTER_HIT);
    PlayCommentry(eCommentryTriggerConditions::CounterHit);
}

// Abilities that would have started during a special move start at its end.
void AnimationController::CheckForAbilityTriggersAtMoveEnd() {
    AnimationController* other = opponentAnimController.Get();
    if (!IsInSpecialMoveSuccess() || !other) return;
    RaiseTrigger(*this, *other, Trigger::ALL);
    if (std::exchange(m_eSavedTriggerForCombo, false)) RaiseTrigger(*this, *other, Trigger::COMBO_NUMBER);
    if (std::exchange(m_eSavedTriggerForHealth, false)) RaiseTrigger(*other, *this, Trigger::LOW_HEALTH);
    if (std::exchange(m_eSavedTriggerForHit, false)) RaiseTrigger(*this, *other, Trigger::HIT_SUCCESS);
    if (std::exchange(m_eSavedTriggerForBigDamage, false)) RaiseTrigger(*this, *other, Trigger::BIG_DAMAGE);
}

// --- Dodges

void AnimationController::ReportDodges() const {
    PanelGamePlayerEvents::OnUpdateDodgeMeterEvent(IsUserRobot(), float(currentDodgeAvailable) / maxDodgeAvailable);
}

void AnimationController::DecDCounter() {
    if (currentDodgeAvailable == maxDodgeAvailable) DodgeRegenCounter = 0;
    currentDodgeAvailable = std::max(0, currentDodgeAvailable - 1);
    ++(IsUserRobot() ? PlayerDodgeCount : OpponentDodgeCount);
    ReportDodges();
    AnimationController* other = opponentAnimController.Get();
    if (!other || !other->IsInOffense()) return;
    RaiseTrigger(*this, *other, Trigger::DODGE_SUCCESS);
    RaiseTrigger(*this, *other, Trigger::ALL);
}

void AnimationController::OneSecTickFun() {
    if (currentDodgeAvailable >= maxDodgeAvailable || DodgeRegenCounter >= DodgeRegenTime) return;
    if (++DodgeRegenCounter < DodgeRegenTime) return;
    ++currentDodgeAvailable;
    if (currentDodgeAvailable < maxDodgeAvailable) DodgeRegenCounter = 0;
    ReportDodges();
}

// --- Stuns

void AnimationController::SetStunStateStunAnim(float stunTime) {
    if (stunTime == 0) stunTime = 4;
    if (Fight::Current().rules.Stun(*this, stunTime)) return;
    m_isInPhysicalStun = m_isInStunAnim = true;
    SetState(CharacterState::Stun, 0);
    CancelCall("ResetStunAnim");
    CallLater("ResetStunAnim", stunTime, [this] { ResetStunAnim(); });
    if (!IsUserRobot() && m_objAIComponent) m_objAIComponent->SetEnabled(false);
    PlayCommentry(eCommentryTriggerConditions::Stun);
}

void AnimationController::ResetStunAnim() {
    if (!m_isInStunAnim) return;
    m_isInPhysicalStun = m_isInStunAnim = false;
    if (!IsUserRobot() && m_objAIComponent) m_objAIComponent->SetEnabled(true);
    if (state == CharacterState::Stun) SetState(CharacterState::Stance, 0.1f);
}
