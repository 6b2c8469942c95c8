#include <algorithm>
#include <cmath>

#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAIController.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/AnimationController.h"
#include "ui/events/TutorialEvents.h"
#include "ui/settings/ControlText.h"

namespace {
// Attacks in a row that the AI guards before the screen tells the player again how to break the guard.
constexpr int GuardsUntilHint = 2;
constexpr float GuardIsFresh = 0.2f, TrustSeconds = 1.1f, Late = 0.4f;
constexpr float TrustsEasy = 100, TrustsHard = 62;  // percent: chance to keep the guard up against a guard breaker
// How many percent each recent guard breaker of the opponent takes off `TrustsEasy` and `TrustsHard`, times its
// `m_weight`.
constexpr float TrustLost = 40;
// Seconds at the start of an attack in which the AI can't guard, if it could act before and didn't foresee the attack.
constexpr float Surprised = 0.2f;
constexpr double HintAgain = 8;  // seconds until the screen may again tell how to break the guard
// An opponent hides if it spends this share of about 6 seconds behind its guard.
constexpr float HidingSeconds = 6, Hides = 0.4f;
constexpr float JustLowered = 0.5f;   // seconds in which a hiding opponent is expected to raise its guard again
constexpr float MostGuard = 0.95f;    // seconds until the AI gives up its guard if it expects no attack
constexpr float MostAtGuard = 0.85f;  // seconds until the AI gives up its guard if the opponent guards, too
constexpr float MostQuiet = 1.05f;    // seconds for which the AI waits in front of a raised guard
constexpr float StepsBack = 0.35f;
constexpr float FewAttacks = 0.35f;  // repetition factor from which the opponent seems to use only a few attacks
constexpr float AnswersLate = 50;    // percent of the counterattacks on a light attack that come late
constexpr float LateBefore = 0.2f;   // seconds before the opponent can act, when a late counterattack begins
// Percent: chance to wait in the guard instead of a step back.
constexpr float WaitsGuardedEasy = 40, WaitsGuardedHard = 110;
}  // namespace

void AIGuard::Watch() {
    const AnimationController& own = Own();
    loweredFor = own.IsInBlock() ? 0 : loweredFor + Time::Delta();
    bool isHiding =
        !ai.sight.SeesAttack() && (own.IsInBlock() || (own.IsInIdle() && upFor > 0 && loweredFor < ai.sight.delay));
    upFor = isHiding ? upFor + Time::Delta() : 0;
    float most = ai.otherGuard.isUp ? MostAtGuard : MostGuard;
    if (upFor > most && !ai.sight.AwaitsBlow() && !IsTrusted() && !ai.sight.HasNotSeenBreaker() && !IsTaught()) Leave();
}

// When the AI lowers its guard, it doesn't guard again for a while, so that the opponent can use that.
void AIGuard::End(CharacterState next) {
    if (States::IsBlock(next) || States::IsBlockReaction(next)) return;
    bool isLowering = Own().IsInIdle() || Own().IsInMovement();
    if (isLowering) risesFrom = std::max(risesFrom, Time::Now() + StaysOpen);
    if (Time::Now() >= trustedTill) return;
    trustedTill = Time::Now();
    PanelGameNotificationEvents::OnWordOverEvent(2);
}

// Gives up the guard for a while, so that an opponent that has waited for this can strike.
void AIGuard::Leave() {
    ai.MajorChoices.clear();
    upFor = 0;
    if (ai.m_DisableAIDecision) return ai.SetState(CharacterState::Stance);
    risesFrom = Time::Now() + StaysOpen;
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

// After being hit, and after landing a light attack, the AI may expect an attack and decide to guard.
void AIGuard::MayDecide() {
    float percent =
        ai.behaviour.Guard * std::lerp(Numbers().GuardEasy, Numbers().GuardHard, ai.CurrentDifficulty / 100);
    if (!ai.sight.isAttentive && !Chance(percent, percent)) return;
    ai.MajorChoices.assign(1, MajorChoice::BLOCK);
    decided = Time::Now();
}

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

// Whether the AI keeps its guard up against a guard breaker. Often it does, because no guard could be broken otherwise.
bool AIGuard::MayTrust() {
    float lost = 0;
    for (const AISight::StateBuffer& slot : ai.sight.bufferredStates)
        if (slot.m_state == CharacterState::PowerfulTurbo) lost += TrustLost * slot.m_weight;
    return Own().IsInBlock() && !ai.sight.foresees && Chance(TrustsEasy - lost, TrustsHard - lost);
}

bool AIGuard::IsTrusted() const {
    bool isBroken = Opponent()->state == CharacterState::PowerfulTurbo &&
                    (trustsItNow || ai.sight.attackBegan <= trustedTill + Late);
    return Own().IsInBlock() && (isBroken || Time::Now() < trustedTill + Late);
}

// Reacting to an attack that has just begun would look as if the AI read the player's buttons.
bool AIGuard::MayGuard() const {
    bool isSurprised = ai.sight.wasFree && !ai.sight.foresees && Opponent()->ClipSeconds() < Surprised;
    return !Opponent()->IsInOffense() || ai.sight.SeesAttack() || (decided < ai.sight.attackBegan && !isSurprised);
}

// A player who walks back guards each attack, although the robot's arms are down until the attack begins.
bool AIOtherGuard::IsGuarding() const {
    bool isWalkingBack = Opponent()->state == CharacterState::Backward && !Opponent()->m_objAIComponent;
    return isWalkingBack || Opponent()->IsInBlock();
}

// `isUp` follows the opponent's guard with the delay with which the AI also sees attacks. An opponent out of reach
// needs no guard, so a lowered one doesn't count there.
void AIOtherGuard::Watch() {
    bool isGuarding = IsGuarding() || Opponent()->IsInBlockReaction();
    bool isFree = isGuarding || Opponent()->MayBegin();
    loweredFor = isFree && !isGuarding ? loweredFor + Time::Delta() : 0;
    bool isNear = !Own().footing.IsOutOfRange() && !Own().footing.IsFarRange();
    loweredNearFor = isNear ? std::min(loweredFor, loweredNearFor + Time::Delta()) : 0;
    if (isFree && (isNear || isGuarding)) hiding += (float(isGuarding) - hiding) * Time::Delta() / HidingSeconds;
    if (isGuarding == isUp) sawAsItIs = Time::Now();
    else if (Time::Now() - sawAsItIs >= ai.sight.delay) isUp = isGuarding;
}

bool AIOtherGuard::IsInTheWay() const {
    bool isUpSoon = hiding > Hides && loweredNearFor < JustLowered;
    return (isUp || isUpSoon) && !ai.guard.IsTaught() && !ai.sight.SeesAttack() &&
           (ai.breaker.IsWaitedFor() || !ai.sight.foresees) && !Opponent()->blows.IsOpen();
}

bool AIOtherGuard::MayBreak() {
    return hiding > Hides && IsInTheWay() && !ai.sight.AwaitsBlow() && Chance(Numbers().BreakEasy, Numbers().BreakHard);
}

bool AIOtherGuard::HidesHim() const { return isUp && hiding > Hides; }

bool AIOtherGuard::Meet() {
    if (MayBreak()) ai.breaker.Begin();
    else if (IsInTheWay() && Chance(Numbers().SpareEasy, Numbers().SpareHard)) WaitInTurn();
    else return false;
    ai.MajorChoices.clear();
    return true;
}

// Waits for the opponent's next move.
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

// After a long wait in front of a raised guard, the AI breaks the guard, or dashes to an opponent out of reach.
bool AIOtherGuard::EndsWait() {
    if (TutorialEvents::Tutorial() != eTutorial::NONE || ai.IsLessonPartner()) return false;
    const AnimationController& own = Own();
    bool isQuiet = isUp && !Opponent()->IsInOffense() && !own.IsInOffense() && !own.IsInReaction();
    quietFor = isQuiet ? quietFor + Time::Delta() : 0;
    bool isOver = quietFor >= MostQuiet;
    if (!isOver || !IsInTheWay() || ai.sight.AwaitsBlow() || ai.HoldsBack() || ai.specials.IsTold() || ai.DontAct() ||
        ai.guard.IsTrusted())
        return false;
    ai.MajorChoices.clear();
    if (own.footing.IsOutOfRange()) ai.SetState(CharacterState::DashForward);
    else ai.breaker.Begin();
    return true;
}

// After a light attack, some counterattacks wait until the opponent can nearly guard again.
void AIRiposte::MayDecide() {
    knowsOpening = true;
    isDue = ai.sight.isAttentive || ai.sight.AwaitsBlow() ||
            Chance(Numbers().RiposteEasy * ai.behaviour.Counter, Numbers().RiposteHard * ai.behaviour.Counter);
    comesLate = !ai.sight.isAttentive && Opponent()->IsInLPAttack() && Chance(AnswersLate, AnswersLate);
}

// The AI may let the opponent guard a counterattack, unless the opponent only waits or keeps repeating a few attacks.
void AIRiposte::MayLeaveGuard() {
    bool isPattern = ai.sight.foresees && ai.sight.moveRepitationFactor >= FewAttacks;
    Own().blows.leavesGuard = leavesGuard > 0 && !ai.breaker.IsWaitedFor() && !isPattern && Share() * 100 < leavesGuard;
}

void AIRiposte::Strike() {
    if (comesLate && Opponent()->SecondsUntilReady() > LateBefore) return;
    isDue = false;
    const Footing& footing = Own().footing;
    if (footing.IsOutOfRange()) return;
    ai.MajorChoices.clear();
    bool isClose = footing.IsOpponentInRange(CharacterState::LeftPunch);
    ai.SetState(isClose ? CharacterState::LeftPunch : CharacterState::RightPunch);
}

void AIRiposte::Watch() {
    if (!Opponent()->blows.IsOpen()) knowsOpening = false, openedAt = Time::Now();
    else if (!knowsOpening && Time::Now() - openedAt >= ai.sight.delay) MayDecide();
}
