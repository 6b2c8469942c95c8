#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAIController.h"
#include "fight/ai/Smartness.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/RobotConfig.h"
#include "ui/events/TutorialEvents.h"

// `StateSet` and `OnHitFrame` are only called for the AI on the opponent's side. It passes them on to the AI that plays
// the player's robot, if there is one.
NewAIController* NewAIController::OtherAI() const {
    return isPlayer || !Opponent() ? nullptr : Opponent()->m_objAIComponent.Get();
}

void NewAIController::StateSet(CharacterState state, AnimationController* objAC) {
    if (NewAIController* other = OtherAI()) other->StateSet(state, objAC);
    if (!smartness || !myAnimController || !Opponent()) return;
    if (Opponent() == objAC) OpponentHasBegun(state);
    else if (myAnimController == objAC) OwnRobotHasBegun(state);
}

void NewAIController::OpponentHasBegun(CharacterState state) {
    sight.Notice();
    breaker.NoteAnswer(state);
    if (Opponent()->IsInOffense()) sight.StartWatching(state);
    else if (otherGuard.IsGuarding() || States::IsSpecial(state) || States::IsSpecialFail(state) ||
             state == CharacterState::DashBackward)
        sight.Learn(state);
    if (Opponent()->IsInOffense() || States::IsBlock(state)) sight.NoteHaste(!States::IsBlock(state));
    if (state == CharacterState::PowerfulTurbo) guard.trustsItNow = guard.MayTrust();
    if (States::IsBlockReaction(state)) ++exploit.blowsGuarded;
    else if (States::IsAttackReaction(state)) exploit.blowsGuarded = 0;
    ScoreReaction(state, true);
}

void NewAIController::OwnRobotHasBegun(CharacterState state) {
    if (myAnimController->IsInOffense()) struckAt = Time::Now(), riposte.MayLeaveGuard();
    breaker.blowsAwaited += myAnimController->IsInOffense() && Opponent()->MayBegin();
    ScoreReaction(state, false);
    if (States::IsSpecial(state) || States::IsSpecialFail(state)) specials.m_objSpstate = CharacterState::None;
    if (States::IsReaction(state)) sight.Notice();  // the AI feels an attack that it hasn't seen
    riposte.isDue = false;
    if (States::IsBlockReaction(state)) riposte.MayDecide(), ++guard.blowsStopped;
    if (States::IsAttackReaction(state)) guard.blowsStopped = 0, guard.MayDecide();
    else if (state != CharacterState::GetUp) guard.decided = AIPart::Never;
}

void NewAIController::ScoreReaction(CharacterState state, bool success) {
    switch (state) {
        case CharacterState::LeftPunchReaction:
        case CharacterState::RightPunchReaction:
        case CharacterState::LeftLowercutReaction:
        case CharacterState::RightHookReaction:
        case CharacterState::RightLowercutReaction:
            return smartness->Impacted(Smartness::Move::LP, success);
        case CharacterState::LeftUppercutReaction:
        case CharacterState::AggressiveRightPunchReaction:
        case CharacterState::PowerfulRightHookReaction:
        case CharacterState::DoubleUppercutReaction:
        case CharacterState::PowerfulTurboReaction:
        case CharacterState::Knockdown:
            return smartness->Impacted(Smartness::Move::HP, success);
        case CharacterState::SpecialMove1Reaction:
        case CharacterState::SpecialMove2Reaction:
        case CharacterState::SpecialMove3Reaction:
            return smartness->Impacted(Smartness::Move::SP, success);
        default:
            return;
    }
}

void NewAIController::OnHitFrame(AnimationController* objAC) {
    if (NewAIController* other = OtherAI()) other->OnHitFrame(objAC);
    if (!myAnimController || !Opponent() || IsFightAboutToEnd() || TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_1)
        return;
    if (Opponent() == objAC) return;
    goesOn = false;
    if (objAC->blows.hasLanded && objAC->IsInLPAttack()) FollowUp();
    if (!goesOn) Watch(myAnimController->Feel().Rest);
}

void NewAIController::Watch(float seconds) {
    watchesTill = Time::Now() + seconds * behaviour.Watch * (0.7f + 0.6f * aggRandomness.Share());
}

void NewAIController::FollowUp() {
    // The kind of robot (heavy, light or thinker) changes the chance of another attack, at difficulty 100 only half as
    // much.
    float own = myAnimController->Feel().Runs;
    goesOn = myAnimController->blows.CanHitSuccessively() &&
             Chance(own + m_balanceInfo.RunEasy * behaviour.Runs, own / 2 + m_balanceInfo.RunHard * behaviour.Runs);
    if (!goesOn) guard.MayDecide();
}

void NewAIController::CheckHitStatus(CharacterState newState) {
    if (AttackPosition(newState) >= 0) hitCount = (hitCount + 1) % 4;
}

void NewAIController::OnCharacterStateChange(AnimationController* fighter, CharacterState oldState,
                                             CharacterState newState) {
    if (!smartness || !myAnimController || !Opponent()) return;
    if (myAnimController == fighter && States::IsSpecial(oldState)) Watch(watchAfterSpecial);
    if (myAnimController == fighter && States::IsSpecialReaction(oldState)) guard.MayDecide();
    if (myAnimController == fighter && (States::IsBlock(oldState) || States::IsBlockReaction(oldState)))
        guard.End(newState);
    if (myAnimController->IsGameAboutToGetOver()) return MajorChoices.clear();
    if (UnderOppAbilityInfluence() || DontReact() || newState == CharacterState::Stance || IsTagInProgress()) return;
    if (myAnimController == fighter) exploit.CountSpam();
    else if (AttackPosition(newState) >= 0) StartRoutine("DelayedReaction", DelayedReaction());
}

Routine NewAIController::DelayedReaction() {
    for (float waited = 0; waited < reactionDelay; waited += Time::Delta()) co_await NextFrame();
    MakeBehaviourDecision(false);
}

bool NewAIController::DontReact() const {
    return exploit.attemptingExpoiltControl || myAnimController->IsAboutToDie() || IsLessonPartner() ||
           TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_1;
}
bool NewAIController::IsTagInProgress() const { return myAnimController->IsTagging() || Opponent()->IsTagging(); }
bool NewAIController::UnderOppAbilityInfluence() const { return myAnimController->m_isInStunAnim; }
