#include <cmath>

#include "engine/scene/Time.h"
#include "fight/ControlText.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAIController.h"
#include "fight/ai/Smartness.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/events/TutorialEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/CollisionController.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/RobotConfig.h"
#include "fight/match/GameStateMachine.h"

namespace {
constexpr int GuardsUntilHint = 2;  // one after the other; the first one of a fight is enough
constexpr float GuardIsFresh = 0.2f, TrustSeconds = 1.1f, Late = 0.4f;
constexpr float TrustsEasy = 100, TrustsHard = 62;  // percent
constexpr float TrustLost = 40;                     // by as much less after a blow that breaks guards
constexpr float Surprised = 0.2f;                   // seconds, by a blow that has begun before his guard
constexpr double HintAgain = 8;                     // seconds
constexpr float OftenRepeated = 0.6f;               // of the last seven attacks, the newest counting most
constexpr float SameOrder = 1.2f;                   // more, when the attack before it was the same too
constexpr float AtOnce = 0.08f;                     // seconds, after he could have struck
constexpr float HasteLearnt = 0.1f, Hasty = 0.8f;   // by each blow and guard; the share of blows that come at once
constexpr float KnownRow = 5;                       // and the one before that: a row learnt by heart
}  // namespace

// --- What the fighters report, to the opponent's AI alone. When the AI plays both sides, that one tells the other.

NewAIController* NewAIController::OtherAI() const {
    return isPlayer || !Opponent() ? nullptr : Opponent()->m_objAIComponent.Get();
}

void NewAIController::StateSet(CharacterState state, AnimationController* objAC) {
    if (NewAIController* other = OtherAI()) other->StateSet(state, objAC);
    if (!smartness || !myAnimController || !Opponent()) return;
    if (Opponent() == objAC) {
        Notice();
        NoteAnswer(state);
        if (Opponent()->IsInOffense()) StartWatching(state);
        if (Opponent()->IsInOffense() || States::IsBlock(state)) NoteHaste(!States::IsBlock(state));
        if (state == CharacterState::PowerfulTurbo) trustsGuard = MayTrustGuard();
        if (States::IsSpecial(state) || States::IsSpecialFail(state)) knowsSpecial = KnowsRow();
        if (States::IsBlockReaction(state)) ++blowsGuarded;
        else if (States::IsAttackReaction(state)) blowsGuarded = 0;
        ScoreReaction(state, true);
    } else if (myAnimController == objAC) {
        if (myAnimController->IsInOffense()) struckAt = Time::Now();
        blowsAwaited += myAnimController->IsInOffense() && Opponent()->MayBegin();
        ScoreReaction(state, false);
        if (States::IsSpecial(state) || States::IsSpecialFail(state)) m_objSpstate = CharacterState::None;
        if (States::IsReaction(state)) Notice();  // it feels what it hasn't seen
        ripostes = false;
        if (States::IsBlockReaction(state)) {
            MayDecideToRiposte();
            ++ownGuards;
        }
        if (States::IsAttackReaction(state)) ownGuards = 0, MayDecideToGuard();
        else if (state != CharacterState::GetUp)
            guardDecided = Never;  // it has done something else, or is on its guard
    }
}

void NewAIController::StartWatching(CharacterState attack) {
    unnoticed = attack, attackBegan = Time::Now();
    wasFree = myAnimController->bIsReadyToAct;
    DrawSight();
}

// Nobody sees each blow equally soon.
void NewAIController::DrawSight() {
    float latest = std::lerp(m_balanceInfo.SightEasy, m_balanceInfo.SightHard, std::min(CurrentDifficulty / 100, 1.0f));
    sight = std::lerp(m_balanceInfo.SightHard, latest, aggRandomness.Share());
}

// The more often it has seen a blow of late, the better it knows what to do about it.
void NewAIController::Notice() {
    if (unnoticed == CharacterState::None) return;
    beat.Note(attackBegan);
    UpdateStateBuffer(std::exchange(unnoticed, CharacterState::None));
    keepsBeat = moveRepitationFactor >= SameOrder && Chance(m_balanceInfo.BeatEasy, m_balanceInfo.BeatHard);
    meetsBlow = keepsBeat && Chance(m_balanceInfo.MeetEasy, m_balanceInfo.MeetHard);
    isAttentive =
        Chance(m_balanceInfo.AttentionEasy * moveRepitationFactor, m_balanceInfo.AttentionHard * moveRepitationFactor);
}

// Whoever neither guards nor pauses before his blows will strike as soon as he can.
void NewAIController::NoteHaste(bool isBlow) {
    haste += HasteLearnt * (float(isBlow && unguardedFor < AtOnce) - haste);
    expectsHaste = haste > Hasty && Chance(m_balanceInfo.HasteEasy, m_balanceInfo.HasteHard);
}

bool NewAIController::KnowsRow() const { return keepsBeat && moveRepitationFactor >= KnownRow; }

// A robot that has been hit, or has struck and doesn't go on, expects a blow: it guards as soon as it can act.
void NewAIController::MayDecideToGuard() {
    float percent =
        behaviour.Guard * std::lerp(m_balanceInfo.GuardEasy, m_balanceInfo.GuardHard, CurrentDifficulty / 100);
    if (!isAttentive && !Chance(percent, percent)) return;
    MajorChoices.assign(1, MajorChoice::BLOCK);
    guardDecided = Time::Now();
}

// Who strikes into a guard stands open.
void NewAIController::MayDecideToRiposte() {
    knowsOpening = true;
    ripostes = isAttentive ||
               Chance(m_balanceInfo.RiposteEasy * behaviour.Counter, m_balanceInfo.RiposteHard * behaviour.Counter);
}
// It reaches whoever stands open wherever that has left him.
void NewAIController::Riposte() {
    ripostes = false;
    const Footing& footing = myAnimController->footing;
    if (footing.IsOutOfRange()) return;
    MajorChoices.clear();
    bool isClose = footing.IsOpponentInRange(CharacterState::LeftPunch);
    SetState(isClose ? CharacterState::LeftPunch : CharacterState::RightPunch);
}

// Once he can do it. The guard stays up until then, and for the blow.
void NewAIController::TellHowToBreakGuard() {
    const AnimationController &own = *myAnimController, &opponent = *Opponent();
    int guards = trustsGuardTill < 0 ? 1 : GuardsUntilHint;
    bool isOwed = ownGuards >= guards && !isPlayer && !TutorialEvents::Active() && !IsSpecialTold();
    isOwed &= Time::Now() - trustsGuardTill >= HintAgain;
    bool isUp = own.IsInBlock() && guardedFor < GuardIsFresh && !attemptingExpoiltControl;
    if (!isOwed || !isUp || !opponent.MayBegin() || !opponent.footing.IsOpponentInRange(CharacterState::PowerfulTurbo))
        return;
    ownGuards = 0;
    trustsGuardTill = Time::Now() + TrustSeconds;
    PanelGameNotificationEvents::OnAdviceEvent(2, ControlText("k_INGAME_BREAK_GUARD"), TrustSeconds);
}
bool NewAIController::TellsHowToBreakGuard() const { return Time::Now() < trustsGuardTill; }
// Else a guard would always be gone by the time that the blow which breaks it lands. Who has just met one minds.
bool NewAIController::MayTrustGuard() {
    float lost = 0;
    for (const StateBuffer& slot : bufferredStates)
        if (slot.m_state == CharacterState::PowerfulTurbo) lost += TrustLost * slot.m_weight;
    return myAnimController->IsInBlock() && !KnowsRow() && Chance(TrustsEasy - lost, TrustsHard - lost);
}
bool NewAIController::TrustsGuard() const {
    bool isBroken =
        Opponent()->state == CharacterState::PowerfulTurbo && (trustsGuard || attackBegan <= trustsGuardTill + Late);
    return myAnimController->IsInBlock() && (isBroken || Time::Now() < trustsGuardTill + Late);
}

// What its own guard has opened it feels; a heavy blow that has met nothing it has to see.
void NewAIController::WatchForOpening() {
    if (!Opponent()->blows.IsOpen()) knowsOpening = false, openedAt = Time::Now();
    else if (!knowsOpening && Time::Now() - openedAt >= sight) MayDecideToRiposte();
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

void NewAIController::UpdateStateBuffer(CharacterState state) {
    if (AttackPosition(state) < 0) return;
    CharacterState before = bufferredStates[0].m_state;
    moveRepitationFactor = 0;
    for (std::size_t i = 0; i < bufferredStates.size(); ++i) {
        if (bufferredStates[i].m_state != state) continue;
        moveRepitationFactor += bufferredStates[i].m_weight;
        bool isSameOrder = i + 1 < bufferredStates.size() && bufferredStates[i + 1].m_state == before;
        if (!isSameOrder) continue;
        bool isKnownRow =
            i + 2 < bufferredStates.size() && bufferredStates[i + 2].m_state == bufferredStates[1].m_state;
        moveRepitationFactor += SameOrder + (isKnownRow ? KnownRow : 0);
    }
    for (std::size_t i = bufferredStates.size() - 1; i > 0; --i)
        bufferredStates[i].m_state = bufferredStates[i - 1].m_state;
    bufferredStates[0].m_state = state;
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
    float own = myAnimController->Feel().Runs;  // the best ones know when to stop
    goesOn = myAnimController->blows.CanHitSuccessively() &&
             Chance(own + m_balanceInfo.RunEasy * behaviour.Runs, own / 2 + m_balanceInfo.RunHard * behaviour.Runs);
    if (!goesOn) MayDecideToGuard();
}

void NewAIController::CheckHitStatus(CharacterState newState) {
    if (AttackPosition(newState) >= 0) hitCount = (hitCount + 1) % 4;
}

void NewAIController::OnCharacterStateChange(AnimationController* fighter, CharacterState oldState,
                                             CharacterState newState) {
    if (!smartness || !myAnimController || !Opponent()) return;
    if (myAnimController == fighter && States::IsSpecial(oldState)) Watch(watchAfterSpecial);
    if (myAnimController == fighter && States::IsSpecialReaction(oldState)) MayDecideToGuard();
    if (myAnimController == fighter && (States::IsBlock(oldState) || States::IsBlockReaction(oldState)))
        EndGuard(newState);
    if (myAnimController->IsGameAboutToGetOver()) return MajorChoices.clear();
    if (UnderOppAbilityInfluence() || DontReact() || newState == CharacterState::Stance || IsTagInProgress()) return;
    if (myAnimController == fighter) CountSpam();
    else if (AttackPosition(newState) >= 0) StartRoutine("DelayedReaction", DelayedReaction());
}

Routine NewAIController::DelayedReaction() {
    for (float waited = 0; waited < reactionDelay; waited += Time::Delta()) co_await NextFrame();
    MakeBehaviourDecision(false);
}

bool NewAIController::DontReact() const {
    return attemptingExpoiltControl || myAnimController->IsAboutToDie() || IsLessonPartner() ||
           TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_1;
}
bool NewAIController::IsTagInProgress() const { return myAnimController->IsTagging() || Opponent()->IsTagging(); }
bool NewAIController::UnderOppAbilityInfluence() const { return myAnimController->m_isInStunAnim; }

// --- The answer to a repeated attack: wait for it, block it, strike back

void NewAIController::CountSpam() {
    if (!Opponent()->IsInOffense() || IsExploitInterrupted() || keepsBeat || IsSpecialTold()) return;
    CharacterState attack = Opponent()->state;
    bool isRepeated = attack == cachedPrev || (isAttentive && moveRepitationFactor >= OftenRepeated);
    attackReactionCount = std::max(0, attackReactionCount + (isRepeated ? 1 : -1));
    cachedPrev = attack;
    if (attackReactionCount < exploitSpamReactionCountThreshold) return;
    if (IsRoutineRunning("AttemptExploitBlock")) return;  // it still waits, and gives the difficulty back at its end
    if (!Chance(m_balanceInfo.AnswerEasy, m_balanceInfo.AnswerHard)) return;
    StartRoutine("AttemptExploitBlock", AttemptExploitBlock());
    StartRoutine("UnableToAttemptExploitControl", UnableToAttemptExploitControl());
}

bool NewAIController::SeesAttack() const {
    const AnimationController& opponent = *Opponent();
    return opponent.IsInOffense() && opponent.ClipSeconds() >= sight;
}
// Nobody answers a blow that has just begun. A guard may have been decided on before; but who has stood there without
// one isn't saved by luck: it would seem to answer the press.
bool NewAIController::MayGuard() const {
    bool isSurprised = wasFree && !keepsBeat && Opponent()->ClipSeconds() < Surprised;
    return !Opponent()->IsInOffense() || SeesAttack() || (guardDecided < attackBegan && !isSurprised);
}
bool NewAIController::IsGuardInVain() const {
    return isAttentive && SeesAttack() && !RightMomentToAttack() &&
           !CollisionController::CanGuardStop(Opponent()->state);
}
// Whoever lowered his guard in the moment of the press would seem to answer it.
bool NewAIController::HasNotSeenBreaker() const {
    return Opponent()->IsInOffense() && !SeesAttack() && !RightMomentToAttack() &&
           !CollisionController::CanGuardStop(Opponent()->state);
}
bool NewAIController::IsBlowComing() const { return isAttentive && SeesAttack() && !RightMomentToAttack(); }
bool NewAIController::RightMomentToBlock() const { return !IsHelpless() && MayGuard(); }
// The attack's hit has passed, or it stands still.
bool NewAIController::RightMomentToAttack() const {
    const AnimationController& opponent = *Opponent();
    return opponent.IsInIdle() || (opponent.IsInOffense() && opponent.myMoveSet->GetCurrentAnimationTime() >
                                                                 opponent.HitFrameTime() + Time::Delta());
}

// Nor does it break off a blow of its own, or what it feels of one that it has guarded: no player can.
bool NewAIController::IsHelpless() const {
    const AnimationController& own = *myAnimController;
    return !own.bIsReadyToAct && (own.IsDown() || own.IsInReaction() || own.IsInOffense() || own.IsInSpecialMoveFail());
}
bool NewAIController::IsExploitInterrupted() const {
    return UnderOppAbilityInfluence() || IsTagInProgress() || IsFightAboutToEnd() || myAnimController->IsAboutToDie() ||
           myAnimController->IsInSpecialMoveSuccess() || myAnimController->IsCharacterDead() ||
           Opponent()->IsCharacterDead();
}

void NewAIController::ResetExploitControl() { attemptingExpoiltControl = false; }

void NewAIController::ResetExploitParams(float difficulty) {
    attemptingExpoiltControl = false;
    attackReactionCount = 0;
    CurrentDifficulty = difficulty;
    UpdateAIDataOnCheat();
}

Routine NewAIController::AttemptExploitBlock() {
    float difficulty = CurrentDifficulty;
    guardDecided = Chance(0, 100) ? Time::Now() : Never;
    CurrentDifficulty = 100;
    UpdateAIDataOnCheat();
    attemptingExpoiltControl = true;
    bool isGuardOfUse = CollisionController::CanGuardStop(cachedPrev);
    while (!RightMomentToBlock() || (!isGuardOfUse && !SeesAttack())) {
        co_await NextFrame();
        if (IsExploitInterrupted()) co_return ResetExploitParams(difficulty);
    }
    if (!isGuardOfUse) {
        StrikeBack(true);
        co_return ResetExploitParams(difficulty);
    }
    if (GameStateMachine::State == ZELTGameState::Fight_With_AI) {
        myAnimController->bIsReadyToAct = true;
        SetState(CharacterState::UpperBlock);
    }
    for (float left = m_balanceInfo.BlockHoldTimeEasy; left > 0;) {
        left -= Time::Delta();
        co_await NextFrame();
        if (IsExploitInterrupted()) co_return ResetExploitParams(difficulty);
        if (IsGuardInVain()) {
            Forestall();
            co_return ResetExploitParams(difficulty);
        }
        bool isSafe = blowsGuarded < 2 || !Opponent()->IsInIdle();  // else he waits for it behind his guard
        if (left < m_balanceInfo.BlockHoldTimeHard && RightMomentToAttack() && isSafe) break;
    }
    for (float left = m_balanceInfo.BlockHoldTimeEasy; left > 0 && (IsHelpless() || !RightMomentToAttack());
         left -= Time::Delta()) {
        co_await NextFrame();
        if (IsExploitInterrupted()) co_return ResetExploitParams(difficulty);
    }
    StrikeBack(false);
    ResetExploitParams(difficulty);
}

// A blow that goes through a guard is a slow one: a quick one lands first.
void NewAIController::StrikeBack(bool isForestalling) {
    AnimationController& own = *myAnimController;
    eTutorial step = TutorialEvents::Tutorial();
    bool isGuided = step == eTutorial::GAMEPLAY_1 || step == eTutorial::GAMEPLAY_2 || step == eTutorial::GAMEPLAY_3;
    if (IsExploitInterrupted() || GameStateMachine::State != ZELTGameState::Fight_With_AI || isGuided ||
        own.IsGameAboutToGetOver() || own.IsAboutToDie() || own.IsCharacterDead() || IsHelpless() || HoldsBack())
        return;
    own.bIsReadyToAct = true;
    own.blows.LetsDoSuccessiveHits();
    MajorChoices.clear();  // what was drawn before the block
    if (BreaksGuard()) BeginTurbo();
    else if (SpecialMoveConditions() && own.footing.CanPerformSpecial(m_objSpstate)) PerformQuickSpecial();
    else if (isForestalling) Forestall();
    else if (!Opponent()->IsInIdle()) PerformQuickCounter();
    else if (!own.footing.IsOutOfRange()) PerformQuickMove();
}

// The regular decisions go on after 3 seconds at the latest.
Routine NewAIController::UnableToAttemptExploitControl() {
    for (float left = 3; left > 0 && attemptingExpoiltControl; left -= Time::Delta()) co_await NextFrame();
    attemptingExpoiltControl = false;
}
