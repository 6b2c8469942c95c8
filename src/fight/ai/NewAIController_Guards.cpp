#include <algorithm>
#include <cmath>

#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAIController.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/events/TutorialEvents.h"
#include "fight/fighter/AnimationController.h"

// Guards: its own, which nobody hides behind for long, and the other one's.

namespace {

constexpr float HidingSeconds = 6, Hides = 0.4f;                // behind his guard, for that share of such a time
constexpr float JustLowered = 0.5f;                             // seconds
constexpr float MostGuard = 0.95f;                              // seconds
constexpr float MostAtGuard = 0.85f;                            // and while the other one guards as well
constexpr float MostQuiet = 1.05f;                              // before his guard, without a blow
constexpr double BreakerTakes = 0.8;                            // seconds
constexpr float StepsBack = 0.35f;                              // seconds
constexpr float TrustEasy = -50, TrustHard = 100;               // percent
constexpr float WaitsGuardedEasy = 40, WaitsGuardedHard = 110;  // percent

}  // namespace

// Nobody uses the moment in which the other one raises or lowers his guard: it is seen as late as a blow.
void NewAIController::WatchGuard() {
    bool isGuarding = Opponent()->IsInBlock() || Opponent()->IsInBlockReaction();
    bool isFree = isGuarding || Opponent()->MayBegin();
    unguardedFor = isFree && !isGuarding ? unguardedFor + Time::Delta() : 0;
    if (isFree) hiding += (float(isGuarding) - hiding) * Time::Delta() / HidingSeconds;
    if (isGuarding == seesGuard) sawGuard = Time::Now();
    else if (Time::Now() - sawGuard >= sight) seesGuard = isGuarding;
}

// Nobody hides for long: unless a blow comes, he does something else then. A guard that he lowers for a moment goes on.
void NewAIController::WatchOwnGuard() {
    const AnimationController& own = *myAnimController;
    loweredFor = own.IsInBlock() ? 0 : loweredFor + Time::Delta();
    bool isHiding = !SeesAttack() && (own.IsInBlock() || (own.IsInIdle() && guardedFor > 0 && loweredFor < sight));
    guardedFor = isHiding ? guardedFor + Time::Delta() : 0;
    float most = seesGuard ? MostAtGuard : MostGuard;
    if (guardedFor > most && !TrustsGuard() && !HasNotSeenBreaker() && !IsTaughtToGuard()) LeaveGuard();
}

// Whoever answers that finds him open. Nobody is told any longer how to break it.
void NewAIController::EndGuard(CharacterState next) {
    if (States::IsBlock(next) || States::IsBlockReaction(next)) return;
    bool isLowering = myAnimController->IsInIdle() || myAnimController->IsInMovement();
    if (isLowering) guardsFrom = std::max(guardsFrom, Time::Now() + StaysOpen);
    if (Time::Now() >= trustsGuardTill) return;
    trustsGuardTill = Time::Now();
    PanelGameNotificationEvents::OnWordOverEvent(2);
}

// Whoever has waited for that finds him open for a while. When he knows that a blow comes now, he steps aside instead,
// or trusts himself to see a heavy one in time.
void NewAIController::LeaveGuard() {
    MajorChoices.clear();
    guardedFor = 0;
    bool isDue = IsBlowDue(BlowTakes);
    if (isDue && !(States::IsHeavyAttack(bufferredStates[0].m_state) && Chance(TrustEasy, TrustHard))) return Dodge();
    guardsFrom = Time::Now() + StaysOpen;
    if (isDue) return SetState(CharacterState::Stance);
    bool mayStrike = !HoldsBack() && !IsSpecialTold();
    if (mayStrike && BreaksGuard()) return BeginTurbo();
    if (FacesGuard()) return WaitInTurn();
    mayStrike &= myAnimController->footing.IsOpponentInRange(CharacterState::RightPunch);
    float chance = aggRandomness.Share();
    if (mayStrike && chance < 0.5f) return Attack(0);
    if (chance < 0.7f) SetState(CharacterState::Stance);
    else LeapBack();
}

// --- The other one's

bool NewAIController::IsTaughtToGuard() { return TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_1; }

// It is up, or will be in time: who mostly hides has only just lowered it.
bool NewAIController::FacesGuard() const {
    bool isUpSoon = hiding > Hides && unguardedFor < JustLowered;
    return (seesGuard || isUpSoon) && !IsTaughtToGuard() && !SeesAttack() && (IsWaitedFor() || !KnowsRow()) &&
           !Opponent()->blows.IsOpen();
}

// Whoever waits behind his guard for a blow that he can answer is fed with no more of them.
bool NewAIController::BreaksGuard() {
    return hiding > Hides && FacesGuard() && !IsBlowDue(BreakerTakes) &&
           Chance(m_balanceInfo.BreakEasy, m_balanceInfo.BreakHard);
}

// A special move comes though it will be guarded, but it isn't told to somebody who does nothing else.
bool NewAIController::IsGuardedAnyway() const { return seesGuard && hiding > Hides; }

// A plain blow at a guard would only leave him open. False: he strikes it all the same.
bool NewAIController::MeetsGuard() {
    if (BreaksGuard()) BeginTurbo();
    else if (FacesGuard() && Chance(m_balanceInfo.SpareEasy, m_balanceInfo.SpareHard)) WaitInTurn();
    else return false;
    MajorChoices.clear();
    return true;
}

// Now in his guard, now a step further away with his arms low: then he can be struck.
void NewAIController::WaitInTurn() {
    float share = aggRandomness.Share();
    if (!myAnimController->IsInBlock() && Time::Now() >= guardsFrom && Chance(WaitsGuardedEasy, WaitsGuardedHard)) {
        waitsTill = Time::Now() + std::lerp(0.5f, MostAtGuard, share);
        return Block();
    }
    waitsTill = Time::Now() + StepsBack + std::lerp(0.2f, 0.6f, share);
    bool hasRoom = !myAnimController->footing.IsOutOfRange() && !myAnimController->footing.isRobotCollidingRing;
    SetState(hasRoom ? CharacterState::Backward : CharacterState::Stance);
    if (hasRoom) StartRoutine("UpdateBackwardState", UpdateBackwardState(StepsBack));
}
bool NewAIController::WaitsInTurn() const { return Time::Now() < waitsTill && FacesGuard(); }

// Nor does he stare at it for long.
bool NewAIController::EndsWait() {
    if (TutorialEvents::Tutorial() != eTutorial::NONE || IsLessonPartner()) return false;
    const AnimationController& own = *myAnimController;
    bool isQuiet = seesGuard && Opponent()->IsInBlock() && !own.IsInOffense() && !own.IsInReaction();
    quietFor = isQuiet ? quietFor + Time::Delta() : 0;
    bool isOver = quietFor >= MostQuiet;
    if (!isOver || !FacesGuard() || IsBlowDue(BreakerTakes) || HoldsBack() || IsSpecialTold() || DontAct() ||
        TrustsGuard())
        return false;
    MajorChoices.clear();
    if (own.footing.IsOutOfRange()) SetState(CharacterState::DashForward);
    else BeginTurbo();
    return true;
}
