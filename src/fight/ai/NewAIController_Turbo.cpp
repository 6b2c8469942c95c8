#include <cmath>

#include "config/Localization.h"
#include "engine/scene/Time.h"
#include "fight/ControlText.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAIController.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/events/TutorialEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/MoveSetScriptZELT.h"

// The blow that no guard stops, for who only waits: it comes as he likes it least. If he leaps back from it, it stays
// crouched until his leap is over, and jumps then. If he strikes first, it is a feint the next time: its guard is up
// when he is about to. Whoever looks at what it does, or attacks, loses nothing by it.

namespace {

constexpr int BlowsAwaited = 2;
constexpr float Crouched = 0.24f;                          // seconds of its clip: from there it jumps
constexpr double ClosesIn = 1.5;                           // seconds
constexpr float WaitsLeast = 0.5f, WaitsMost = 1;          // seconds from its start
constexpr float AfterLeap = 0.05f, LongAfterLeap = 0.35f;  // seconds
constexpr float WaitsForHim = 0.6f;                        // seconds, while he is out of reach
constexpr float FeintBefore = 0.03f, FeintAfter = 0.13f;   // seconds, than he began his blow the last time

}  // namespace

// Its last blows have come to somebody who was free to strike, and never did so of himself.
bool NewAIController::IsWaitedFor() const { return blowsAwaited >= BlowsAwaited; }

void NewAIController::NoteAnswer(CharacterState answer) {
    const AnimationController& own = *myAnimController;
    bool isBlow = States::IsOffensive(answer);
    if (isBlow && !own.IsInOffense() && !own.IsInReaction()) blowsAwaited = 0;
    if (own.state != CharacterState::PowerfulTurbo || own.SecondsUntilHit() < 0) return;
    if (answer == CharacterState::DashBackward) nextTurbo = Turbo::Waits;
    else if (isBlow) nextTurbo = Turbo::Feint, struckFirstAfter = float(Time::Now() - struckAt);
}

NewAIController::Turbo NewAIController::DrawTurbo() {
    float percent = std::lerp(m_balanceInfo.VaryEasy, m_balanceInfo.VaryHard, std::sqrt(CurrentDifficulty / 100));
    bool mayVary = IsWaitedFor() && TutorialEvents::Tutorial() == eTutorial::NONE;
    return mayVary && Chance(percent, percent) ? nextTurbo : Turbo::Comes;
}

// One that may not come at once begins so near that a quick blow stops it.
void NewAIController::BeginTurbo() {
    bool hasClosedIn = Time::Now() < turboWaitsTill;
    turbo = hasClosedIn ? nextTurbo : DrawTurbo();
    if (turbo != Turbo::Comes && !Opponent()->footing.IsOpponentInRange(CharacterState::LeftPunch)) {
        turboWaitsTill = Time::Now() + ClosesIn;
        return SetState(CharacterState::DashForward);
    }
    SetState(CharacterState::PowerfulTurbo);
    if (turbo == Turbo::Comes || myAnimController->state != CharacterState::PowerfulTurbo) return;
    float share = aggRandomness.Share();
    float seconds = turbo == Turbo::Waits ? std::lerp(WaitsLeast, WaitsMost, share)
                                          : struckFirstAfter + std::lerp(-FeintBefore, FeintAfter, share);
    turboWaitsTill = Time::Now() + seconds;
    TellToStrikeFirst();
}

// Until he has found that out.
void NewAIController::TellToStrikeFirst() const {
    std::string word = Localize("k_INGAME_UNBLOCKABLE");
    if (!isPlayer && struckFirstAfter == 0) word += "\n" + ControlText("k_INGAME_STRIKE_FIRST");
    PanelGameNotificationEvents::OnWordEvent(isPlayer ? 1 : 2, word, !isPlayer);
}

void NewAIController::LeadTurbo() {
    AnimationController& own = *myAnimController;
    if (own.state != CharacterState::PowerfulTurbo) turbo = Turbo::Comes;
    if (own.IsInReaction()) turboWaitsTill = 0;
    if (turbo == Turbo::Comes || own.myMoveSet->GetCurrentAnimationTime() < Crouched) return;
    own.blows.HoldBack();
    if (turbo == Turbo::Waits && Opponent()->state == CharacterState::DashBackward)
        turboWaitsTill =
            std::max(turboWaitsTill, Time::Now() + std::lerp(AfterLeap, LongAfterLeap, aggRandomness.Share()));
    if (Time::Now() < turboWaitsTill) return;
    if (turbo == Turbo::Feint) return EndFeint();
    if (own.footing.WillReach()) turbo = Turbo::Comes, own.blows.LetGo();
    else if (Time::Now() > turboWaitsTill + WaitsForHim) SetState(CharacterState::Stance);
}

// Who hasn't fallen for it gets one that waits the next time.
void NewAIController::EndFeint() {
    if (!Opponent()->IsInOffense()) nextTurbo = Turbo::Waits;
    SetState(CharacterState::UpperBlock);
    StartRoutine("DelayedUnblockAfter", DelayedUnblockAfter(BlockHoldTime));
}
