#include <glm/geometric.hpp>

#include "core/AbilityTypes.h"
#include "engine/base/Log.h"
#include "engine/scene/Time.h"
#include "fight/events/FightFaultEvents.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/AnimationControllerObserver.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/CollisionController.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightRules.h"
#include "fight/match/GameStateMachine.h"
#include "fight/moves/ZELTDeck.h"
#include "ui/events/FightSoundEvents.h"

namespace {

bool IsFighting() {
    return GameStateMachine::State == ZELTGameState::Fight_With_AI || GameStateMachine::State == ZELTGameState::Special;
}

void TellFault(const AnimationController& robot, const std::string& what) {
    Log::Error("Fight", "{} {}", robot.Tag(), what);
    FightFaultEvents::OnFault(what, &robot);
}

// States that a robot without health may enter, too.
bool IsTerminal(CharacterState s) {
    return States::IsTagging(s) ||
           States::IsOneOf(s, CharacterState::MenuStanceLong, CharacterState::FallDown, CharacterState::WeakStance);
}

// If the AI has only just raised its guard, delays the player's attack a little, so that the player sees the guard
// first.
void AwaitGuard(AnimationController& striker) {
    float left = striker.SecondsUntilHit();
    bool isLate = striker.IsInOffense() && left > 0 && left < Blows::GuardRises;
    if (isLate && CollisionController::CanGuardStop(striker.GetState()))
        striker.mechanimanimState->speed *= std::max(left, 0.001f) / Blows::GuardRises;
}

bool KeepsMoveSequence(CharacterState s) {
    return States::IsOffensive(s) || States::IsSpecialFail(s) ||
           States::IsOneOf(s, CharacterState::Stance, CharacterState::Stun, CharacterState::DashForward,
                           CharacterState::DashBackward, CharacterState::ForwardBlock, CharacterState::BackwardBlock,
                           CharacterState::GetOut, CharacterState::UpperBlock);
}

}  // namespace

bool AnimationController::SetState(CharacterState value, float fadeLength) {
    if (!SetStateDirectly(value, fadeLength)) return false;
    TellObserver();
    return true;
}
void AnimationController::TellObserver() {
    if (observer) observer->StateSet(state, this);
}

bool AnimationController::SetStateDirectly(CharacterState value, float fadeLength) {
    if (!Object().IsActiveInScene()) return false;
    isGoingToAttack = false;
    const ClipRecord* clip = myMoveSet->clips.Current();
    if (value == state && mechanimanimState && clip && clip->wrapMode == WrapMode::Loop) return false;
    if (!States::IsTagging(value)) myMoveSet->SetRootMotion(true);
    if (!IsChangeAllowed(value)) return false;

    blows.endsCombo = blows.MayFlowInto(value) && !blows.MayFlowOn();
    footing.EnterState(value);
    if (IsInOffense() && States::IsReaction(value)) blows.BeCountered(value);

    blows.wasVulnerable = blows.IsVulnerable() || blows.HasGuardUp();
    if (States::IsOffensive(value)) blows.guardsTill = 0;
    else if (IsInBlock() || IsInBlockReaction()) blows.guardsTill = Time::Now() + Blows::GuardSinks;
    CharacterState old = std::exchange(state, value);
    bool wasOpen = blows.isOpen || old == CharacterState::Stun;
    if (wasOpen && (IsInReaction() || IsTagging())) PanelGameNotificationEvents::OnWordOverEvent(IsUserRobot() ? 1 : 2);
    blows.hasLanded = blows.isOpen = blows.isHeldBack = blows.isBraced = false;
    blows.charge = 0;
    bIsReadyToAct = false;  // set before the event below, whose handlers react to the new state
    ++changes;
    if (!KeepsMoveSequence(value)) m_eCharacterMoveSequenceList.clear();
    if (IsDashing()) PlayCommentry(eCommentryTriggerConditions::Dash);
    else if (IsInAttackReaction()) PlayCommentry(eCommentryTriggerConditions::Toe_To_Toe_Generic);
    isGoingToAttack = IsInOffense();
    OnStateChangeEvent(this, old, state);
    if ((isGoingToAttack || IsInSpecialMoveSuccess()) && Opponent())
        abilities.RaiseTrigger(eAbilityTriggerType::ATTACK_PRESSED);

    EnterClip(fadeLength);
    if (States::IsVictory(state)) EnterVictory();
    if (States::IsStaged(state) && Info(state)->bCapsuleReduction) footing.ReduceCapsuleRadius();
    if (States::IsStaged(state)) {
        DisableRootMotionComputer();
        footing.DisableRobotColliders();
        if (state == CharacterState::SpecialMove3)
            m_ContenderRef->CheckSignatureMoveAbilityTriggerZELT(playerNum, state, true, false, -1);
    }
    return true;
}

void AnimationController::Show(CharacterState value, const std::string& clip, float fadeLength) {
    const AnimationInfo* info = Info(value);
    const std::string& name = clip.empty() && info ? info->animName : clip;
    if (!myMoveSet->PlayAnimation(name, fadeLength, false))
        return TellFault(*this, fmt::format("has no clip {} for {}", name, NameOf(value)));
    mechanimanimState = myMoveSet->GetAnimationData(name);
    CharacterState old = std::exchange(state, value);
    OnStateChangeEvent(this, old, state);
}

bool AnimationController::IsChangeAllowed(CharacterState& value) {
    if (IsTagging() && value == state) return false;
    if (States::IsReaction(value) && !States::IsStaged(value) && !IsReadyToReactState()) return false;
    bool isLeavingWall = value == CharacterState::Forward || value == CharacterState::DashForward ||
                         IsInSpecialMoveSuccess() || IsInSpecialMoveReaction();
    if (!IsUserRobot() && isLeavingWall) footing.isRobotCollidingRing = false;

    unsigned before = changes;
    if (IsFighting() && !IsTerminal(value) && !ending.CheckIfHealthIsZeroInSetState(value)) return false;
    if (changes != before) return false;

    const AnimationInfo* info = Info(value);
    if (info && myMoveSet->AnimationExists(info->animName)) return true;
    TellFault(*this, fmt::format("has no clip for {}", NameOf(value)));
    return false;
}

void AnimationController::EnterClip(float fadeLength) {
    const AnimationInfo& info = *Info(state);
    if (IsInBlock() && !IsUserRobot() && Opponent()) AwaitGuard(*Opponent());
    myMoveSet->PlayAnimation(info.animName, fadeLength, false);
    mechanimanimState = myMoveSet->GetAnimationData(info.animName);
    mechanimanimState->speed = mechanimanimState->baseSpeed;
    blows.AnnounceGuardBreaker();
    footing.EnterClip(mechanimanimState->length, info.dashBackDistance);
    if (IsInReaction() && Opponent()) footing.dashBackRate *= Opponent()->Feel().Push / Feel().Weight;
    blows.prevFrameRenderAnimTime = 0;
    if (IsInOffense() && Opponent()) Opponent()->blows.AwaitAnswer();
}

void AnimationController::EnterVictory() {
    AnimationController* loser = Opponent().Get();
    float length = mechanimanimState->length;
    OnVictory(this, loser, length);
    transform().SetPosition({Info(state)->spawnPositionX, transform().Position().y, 0});
    transform().SetAngles({0, 180, 0});
}

void AnimationController::SetBufferedState(CharacterState value) {
    bufferedState = value;
    bufferedFor = TIME_LIMIT_FOR_BUFFERED_STATE;
}

bool AnimationController::IsReadyToReactState() const {
    const AnimationInfo* info = Info(state);
    return !mechanimanimState || !info || mechanimanimState->secondsPlayed >= info->reactOverFrameTime;
}

float AnimationController::FactorHealth() const { return m_HealthManager->FactorHealth(); }
float AnimationController::Energy() const { return battleGauge->BattleGaugePoints(); }
float AnimationController::MostEnergy() const { return battleGauge->GetMaxBGPBasedOnSPLevelUnlocked(); }

void AnimationController::EnableRootMotionComputer() {
    myMoveSet->SetRootMotion(true);
    if (Opponent()) Opponent()->myMoveSet->SetRootMotion(true);
}
void AnimationController::DisableRootMotionComputer() {
    myMoveSet->SetRootMotion(false);
    if (Opponent()) Opponent()->myMoveSet->SetRootMotion(false);
}

void AnimationController::SetStunStateStunAnim(float stunTime) {
    if (stunTime == 0) stunTime = 4;
    PlayCommentry(eCommentryTriggerConditions::Stun);
    if (Fight::Current().rules.Stun(*this, stunTime)) return;
    m_isInStunAnim = true;
    stunnedTill = Time::Now() + stunTime;
    // In a special move or a rip-off, the robot is stunned when that has ended.
    if (!States::IsStaged(state)) GoOnStunned(0);
    CancelCall("ResetStunAnim");
    CallLater("ResetStunAnim", stunTime, [this] { ResetStunAnim(); });
    if (!IsUserRobot() && observer) observer->SetEnabled(false);
}

void AnimationController::GoOnStunned(float fadeLength) {
    SetState(CharacterState::Stun, fadeLength);
    if (state == CharacterState::Stun)
        PanelGameNotificationEvents::OnOpenEvent(IsUserRobot() ? 1 : 2, float(stunnedTill - Time::Now()));
}

void AnimationController::ResetStunAnim() {
    if (!m_isInStunAnim) return;
    m_isInStunAnim = false;
    if (!IsUserRobot() && observer) observer->SetEnabled(true);
    if (state == CharacterState::Stun) SetState(CharacterState::Stance, 0.1f);
}

void AnimationController::PlayCommentry(eCommentryTriggerConditions cond) {
    FightSoundEvents::OnCommentary(cond, playerNum);
}
