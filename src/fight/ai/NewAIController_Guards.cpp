#include <algorithm>
#include <cmath>

#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAIController.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/AnimationController.h"
#include "ui/events/TutorialEvents.h"
#include "ui/settings/ControlText.h"

// Guards: its own, which nobody hides behind for long, and the other one's.

namespace {
constexpr int GuardsUntilHint = 2;  // one after the other; the first one of a fight is enough
constexpr float GuardIsFresh = 0.2f, TrustSeconds = 1.1f, Late = 0.4f;
constexpr float TrustsEasy = 100, TrustsHard = 62;              // percent
constexpr float TrustLost = 40;                                 // by as much less after a blow that breaks guards
constexpr float Surprised = 0.2f;                               // seconds, by a blow that has begun before his guard
constexpr double HintAgain = 8;                                 // seconds
constexpr float HidingSeconds = 6, Hides = 0.4f;                // behind his guard, for that share of such a time
constexpr float JustLowered = 0.5f;                             // seconds
constexpr float MostGuard = 0.95f;                              // seconds
constexpr float MostAtGuard = 0.85f;                            // and while the other one guards as well
constexpr float MostQuiet = 1.05f;                              // before his guard, without a blow
constexpr double BreakerTakes = 0.8;                            // seconds
constexpr float StepsBack = 0.35f;                              // seconds
constexpr float AnswersLate = 50;                               // percent, of its answers to a light blow
constexpr float LateBefore = 0.2f;                              // seconds, until he could guard
constexpr float TrustEasy = -50, TrustHard = 100;               // percent
constexpr float WaitsGuardedEasy = 40, WaitsGuardedHard = 110;  // percent
}  // namespace

// Nobody hides for long: unless a blow comes, he does something else then. A guard that he lowers for a moment goes on.
void AIGuard::Watch() {
    const AnimationController& own = Own();
    loweredFor = own.IsInBlock() ? 0 : loweredFor + Time::Delta();
    bool isHiding =
        !ai.sight.SeesAttack() && (own.IsInBlock() || (own.IsInIdle() && upFor > 0 && loweredFor < ai.sight.delay));
    upFor = isHiding ? upFor + Time::Delta() : 0;
    float most = ai.otherGuard.isUp ? MostAtGuard : MostGuard;
    if (upFor > most && !IsTrusted() && !ai.sight.HasNotSeenBreaker() && !IsTaught()) Leave();
}

// Whoever answers that finds him open. Nobody is told any longer how to break it.
void AIGuard::End(CharacterState next) {
    if (States::IsBlock(next) || States::IsBlockReaction(next)) return;
    bool isLowering = Own().IsInIdle() || Own().IsInMovement();
    if (isLowering) risesFrom = std::max(risesFrom, Time::Now() + StaysOpen);
    if (Time::Now() >= trustedTill) return;
    trustedTill = Time::Now();
    PanelGameNotificationEvents::OnWordOverEvent(2);
}

// Whoever has waited for that finds him open for a while. When he knows that a blow comes now, he steps aside instead,
// or trusts himself to see a heavy one in time.
void AIGuard::Leave() {
    ai.MajorChoices.clear();
    upFor = 0;
    if (ai.m_DisableAIDecision) return ai.SetState(CharacterState::Stance);
    bool isDue = ai.sight.IsBlowDue(AISight::BlowTakes);
    if (isDue && !(States::IsHeavyAttack(ai.sight.bufferredStates[0].m_state) && Chance(TrustEasy, TrustHard)))
        return ai.Dodge();
    risesFrom = Time::Now() + StaysOpen;
    if (isDue) return ai.SetState(CharacterState::Stance);
    bool mayStrike = !ai.HoldsBack() && !ai.specials.IsTold();
    if (mayStrike && ai.otherGuard.MayBreak()) return ai.breaker.Begin();
    if (ai.otherGuard.IsInTheWay()) return ai.otherGuard.WaitInTurn();
    mayStrike &= Own().footing.IsOpponentInRange(CharacterState::RightPunch);
    float chance = Share();
    if (mayStrike && chance < 0.5f) return ai.Attack(0);
    if (chance < 0.7f) ai.SetState(CharacterState::Stance);
    else ai.LeapBack();
}

bool AIGuard::IsTaught() { return TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_1; }

// A robot that has been hit, or has struck and doesn't go on, expects a blow: it guards as soon as it can act.
void AIGuard::MayDecide() {
    float percent =
        ai.behaviour.Guard * std::lerp(Numbers().GuardEasy, Numbers().GuardHard, ai.CurrentDifficulty / 100);
    if (!ai.sight.isAttentive && !Chance(percent, percent)) return;
    ai.MajorChoices.assign(1, MajorChoice::BLOCK);
    decided = Time::Now();
}

// Once he can do it. The guard stays up until then, and for the blow.
void AIGuard::TellHowToBreak() {
    const AnimationController &own = Own(), &opponent = *Opponent();
    int guards = trustedTill < 0 ? 1 : GuardsUntilHint;
    bool isOwed = blowsStopped >= guards && !ai.isPlayer && !TutorialEvents::Active() && !ai.specials.IsTold();
    isOwed &= Time::Now() - trustedTill >= HintAgain;
    bool isUp = own.IsInBlock() && upFor < GuardIsFresh && !ai.exploit.attemptingExpoiltControl;
    if (!isOwed || !isUp || !opponent.MayBegin() || !opponent.footing.IsOpponentInRange(CharacterState::PowerfulTurbo))
        return;
    blowsStopped = 0;
    trustedTill = Time::Now() + TrustSeconds;
    PanelGameNotificationEvents::OnAdviceEvent(2, ControlText("k_INGAME_BREAK_GUARD"), TrustSeconds);
}

bool AIGuard::TellsHowToBreak() const { return Time::Now() < trustedTill; }

// Else a guard would always be gone by the time that the blow which breaks it lands. Who has just met one minds.
bool AIGuard::MayTrust() {
    float lost = 0;
    for (const AISight::StateBuffer& slot : ai.sight.bufferredStates)
        if (slot.m_state == CharacterState::PowerfulTurbo) lost += TrustLost * slot.m_weight;
    return Own().IsInBlock() && !ai.sight.KnowsRow() && Chance(TrustsEasy - lost, TrustsHard - lost);
}

bool AIGuard::IsTrusted() const {
    bool isBroken = Opponent()->state == CharacterState::PowerfulTurbo &&
                    (trustsItNow || ai.sight.attackBegan <= trustedTill + Late);
    return Own().IsInBlock() && (isBroken || Time::Now() < trustedTill + Late);
}

// Nobody answers a blow that has just begun. A guard may have been decided on before; but who has stood there without
// one isn't saved by luck: it would seem to answer the press.
bool AIGuard::MayGuard() const {
    bool isSurprised = ai.sight.wasFree && !ai.sight.keepsBeat && Opponent()->ClipSeconds() < Surprised;
    return !Opponent()->IsInOffense() || ai.sight.SeesAttack() || (decided < ai.sight.attackBegan && !isSurprised);
}

// --- The other one's

// Nobody uses the moment in which the other one raises or lowers his guard: it is seen as late as a blow.
void AIOtherGuard::Watch() {
    bool isGuarding = Opponent()->IsInBlock() || Opponent()->IsInBlockReaction();
    bool isFree = isGuarding || Opponent()->MayBegin();
    loweredFor = isFree && !isGuarding ? loweredFor + Time::Delta() : 0;
    if (isFree) hiding += (float(isGuarding) - hiding) * Time::Delta() / HidingSeconds;
    if (isGuarding == isUp) sawAsItIs = Time::Now();
    else if (Time::Now() - sawAsItIs >= ai.sight.delay) isUp = isGuarding;
}

// It is up, or will be in time: who mostly hides has only just lowered it.
bool AIOtherGuard::IsInTheWay() const {
    bool isUpSoon = hiding > Hides && loweredFor < JustLowered;
    return (isUp || isUpSoon) && !ai.guard.IsTaught() && !ai.sight.SeesAttack() &&
           (ai.breaker.IsWaitedFor() || !ai.sight.KnowsRow()) && !Opponent()->blows.IsOpen();
}

// Whoever waits behind his guard for a blow that he can answer is fed with no more of them.
bool AIOtherGuard::MayBreak() {
    return hiding > Hides && IsInTheWay() && !ai.sight.IsBlowDue(BreakerTakes) &&
           Chance(Numbers().BreakEasy, Numbers().BreakHard);
}

// A special move comes though it will be guarded, but it isn't told to somebody who does nothing else.
bool AIOtherGuard::HidesHim() const { return isUp && hiding > Hides; }

// A plain blow at a guard would only leave him open. False: he strikes it all the same.
bool AIOtherGuard::Meet() {
    if (MayBreak()) ai.breaker.Begin();
    else if (IsInTheWay() && Chance(Numbers().SpareEasy, Numbers().SpareHard)) WaitInTurn();
    else return false;
    ai.MajorChoices.clear();
    return true;
}

// Now in his guard, now a step further away with his arms low: then he can be struck.
void AIOtherGuard::WaitInTurn() {
    float share = Share();
    if (!Own().IsInBlock() && Time::Now() >= ai.guard.risesFrom && Chance(WaitsGuardedEasy, WaitsGuardedHard)) {
        waitsTill = Time::Now() + std::lerp(0.5f, MostAtGuard, share);
        return ai.Block();
    }
    waitsTill = Time::Now() + StepsBack + std::lerp(0.2f, 0.6f, share);
    bool hasRoom = !Own().footing.IsOutOfRange() && !Own().footing.isRobotCollidingRing;
    ai.SetState(hasRoom ? CharacterState::Backward : CharacterState::Stance);
    if (hasRoom) ai.StartRoutine("UpdateBackwardState", ai.UpdateBackwardState(StepsBack));
}

bool AIOtherGuard::WaitsInTurn() const { return Time::Now() < waitsTill && IsInTheWay(); }

// Nor does he stare at it for long.
bool AIOtherGuard::EndsWait() {
    if (TutorialEvents::Tutorial() != eTutorial::NONE || ai.IsLessonPartner()) return false;
    const AnimationController& own = Own();
    bool isQuiet = isUp && Opponent()->IsInBlock() && !own.IsInOffense() && !own.IsInReaction();
    quietFor = isQuiet ? quietFor + Time::Delta() : 0;
    bool isOver = quietFor >= MostQuiet;
    if (!isOver || !IsInTheWay() || ai.sight.IsBlowDue(BreakerTakes) || ai.HoldsBack() || ai.specials.IsTold() ||
        ai.DontAct() || ai.guard.IsTrusted())
        return false;
    ai.MajorChoices.clear();
    if (own.footing.IsOutOfRange()) ai.SetState(CharacterState::DashForward);
    else ai.breaker.Begin();
    return true;
}

// --- Whoever stands open after a blow is struck at once.

// Who strikes into a guard stands open. To a light blow that he doesn't repeat every other answer waits until he can
// guard again, and is dropped when something else comes first: else attacking would cost too much.
void AIRiposte::MayDecide() {
    knowsOpening = true;
    isDue = ai.sight.isAttentive ||
            Chance(Numbers().RiposteEasy * ai.behaviour.Counter, Numbers().RiposteHard * ai.behaviour.Counter);
    comesLate = !ai.sight.isAttentive && Opponent()->IsInLPAttack() && Chance(AnswersLate, AnswersLate);
}

// An easy one leaves him time: who guards as soon as he reads that he stands open is saved, unless he only waits.
void AIRiposte::MayLeaveGuard() {
    Own().blows.leavesGuard = leavesGuard > 0 && !ai.breaker.IsWaitedFor() && Share() * 100 < leavesGuard;
}

// It reaches whoever stands open wherever that has left him.
void AIRiposte::Strike() {
    if (comesLate && Opponent()->SecondsUntilReady() > LateBefore) return;
    isDue = false;
    const Footing& footing = Own().footing;
    if (footing.IsOutOfRange()) return;
    ai.MajorChoices.clear();
    bool isClose = footing.IsOpponentInRange(CharacterState::LeftPunch);
    ai.SetState(isClose ? CharacterState::LeftPunch : CharacterState::RightPunch);
}

// What its own guard has opened it feels; a heavy blow that has met nothing it has to see.
void AIRiposte::Watch() {
    if (!Opponent()->blows.IsOpen()) knowsOpening = false, openedAt = Time::Now();
    else if (!knowsOpening && Time::Now() - openedAt >= ai.sight.delay) MayDecide();
}
